import { Schema, type Node } from 'prosemirror-model'
import { toMap, type JsonMap } from '#app/base/json.ts'
import { lineLook, textLook } from './looks.ts'

/** A line or a piece of text as the page holds it, so that what is typed beside it or copied keeps its formats. */
const formatsOf = (element: HTMLElement) => ({ formats: toMap(element.dataset.formats) ?? {} })

function embedOf(element: HTMLElement) {
  const insert = toMap(element.dataset.embed)
  return insert ? { insert, ...formatsOf(element) } : false
}

/**
 * A document is a row of lines. Formats are kept as they came: what this app doesn't know survives.
 * Those of an embed belong to it alone and never pass to the text beside it.
 */
export const schema = new Schema({
  nodes: {
    doc: { content: 'line+' },
    line: {
      content: '(text | embed)*',
      attrs: { formats: { default: {} } },
      parseDOM: [{ tag: 'p', getAttrs: formatsOf }],
      toDOM: ({ attrs }) => ['p', { 'data-formats': JSON.stringify(attrs.formats), ...lineLook(attrs.formats) }, 0],
    },
    text: {},
    embed: {
      inline: true,
      selectable: false,
      attrs: { insert: {}, formats: { default: {} } },
      parseDOM: [{ tag: 'span[data-embed]', getAttrs: embedOf }],
      toDOM: ({ attrs }) => ['span', { 'data-embed': JSON.stringify(attrs.insert), 'data-formats': JSON.stringify(attrs.formats) }],
    },
  },
  marks: {
    look: {
      attrs: { formats: {} },
      parseDOM: [{ tag: ':is(a, span)[data-formats]:not([data-embed])', getAttrs: formatsOf }],
      toDOM({ attrs }) {
        const look = textLook(attrs.formats)
        return [look.href ? 'a' : 'span', { 'data-formats': JSON.stringify(attrs.formats), ...look }, 0]
      },
    },
  },
})

const { look } = schema.marks

export const marksOf = (formats: JsonMap = {}) => (Object.keys(formats).length ? [look!.create({ formats })] : [])

/** The formats of a line, an embed or a piece of text. */
export const formatsIn = ({ attrs, marks, isText }: Pick<Node, 'attrs' | 'marks' | 'isText'>): JsonMap =>
  (isText ? look!.isInSet(marks)?.attrs.formats : attrs.formats) ?? {}
