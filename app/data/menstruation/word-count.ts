const ideographs = /[\u4E00-\u9FFF\u3400-\u4DBF\uF900-\uFAFF\u{20000}-\u{2A6DF}\u{2A700}-\u{2CEAF}]/gu
const words = /\b[a-zA-Z0-9]+\b/g

const count = (text: string, pattern: RegExp) => text.match(pattern)?.length ?? 0

/** Each Chinese character counts as a word; a text of signs alone counts as one. */
export const countWords = (text: string) =>
  count(text, ideographs) + count(text, words) || (text.trim() ? 1 : 0)
