import type { Node } from 'prosemirror-model'
import Delta from 'quill-delta'
import type { Operation } from '#app/data/document/document.ts'
import '#app/data/document/join-documents.ts'
import { formatsIn, marksOf, schema } from './schema.ts'

const { doc, line, embed } = schema.nodes

export function toPage(document: Delta): Node {
  const lines: Node[] = []
  document.eachLine(({ ops }, formats) => void lines.push(line!.create({ formats }, (ops as Operation[]).map(toInline))))
  return doc!.create(null, lines.length ? lines : line!.create())
}

const toInline = ({ insert, attributes = {} }: Operation) =>
  typeof insert === 'string' ? schema.text(insert, marksOf(attributes)) : embed!.create({ insert, formats: attributes })

const known = new WeakMap<Node, Delta>()

/** The same page always gives the same document. */
export function toDelta(page: Node): Delta {
  const document = known.get(page) ?? readPage(page)
  known.set(page, document)
  return document
}

function readPage(page: Node) {
  const document = new Delta()
  page.forEach((line) => {
    line.forEach((inline) => void document.insert(inline.text ?? inline.attrs.insert, formatsIn(inline)))
    document.insert('\n', formatsIn(line))
  })
  return document
}

/**
 * In a document every letter, embed and line break counts as one; on the page a line has a start and an end.
 * An offset behind the last word leads there.
 */
export function toPosition(page: Node, offset: number) {
  let position = 1
  for (const { content, nodeSize } of page.children) {
    if (offset <= content.size) return position + offset
    offset -= content.size + 1
    position += nodeSize
  }
  return page.content.size - 1
}

export const toOffset = (page: Node, position: number) => position - 1 - page.resolve(position).index(0)
