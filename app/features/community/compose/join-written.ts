import type { Operation } from '#app/data/document/document.ts'
import { joinDocuments } from '#app/data/document/join-documents.ts'
import { joinValues, type Apart } from '#app/store/merge.ts'
import type { Written } from './compose-controller.ts'

/** Joins two changes of the same words and pictures: whatever one side has added or taken away counts. */
export function joinWritten({ known, ours, theirs }: Apart<Written>): Written {
  const document = joinDocuments({ known: known.map(documentOf), ours: documentOf(ours), theirs: documentOf(theirs) })
  const images = joinValues({ known: known.map(({ images }) => images), ours: ours.images, theirs: theirs.images })
  return { text: document.map(({ insert }) => insert).join('').replace(/\n$/, ''), images: images as string[] }
}

const documentOf = ({ text }: Written): Operation[] => [{ insert: `${text}\n` }]
