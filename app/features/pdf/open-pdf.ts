/*
 * Opens PDF bytes with pdf.js, after telling it where its worker is.
 */
import { getDocument, GlobalWorkerOptions } from 'pdfjs-dist/legacy/build/pdf.mjs'
import worker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

GlobalWorkerOptions.workerSrc = worker

export const openPdf = (data: Uint8Array) => getDocument({ data })
