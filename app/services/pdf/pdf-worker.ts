/*
 * Finds a font for each document that is asked for, then makes the PDF with it.
 */
import { answerWith } from '#app/platform/asked-worker.ts'
import { createPdf, type Content } from './create-pdf.ts'
import { drawLetter } from './draw-letter.ts'
import { findFont } from './find-font.ts'

answerWith(async (content: Content) => createPdf(content, await findFont(), drawLetter))
