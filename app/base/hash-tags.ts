/** A hash sign and a word that ends at white space, at the end of the text or before "＃#". */
export const tagPattern = /[＃#]([^\s＃#]+(?=\s|$|＃#))/g

/** A name as it stands behind a hash sign: a blank would end it. */
export const toTagName = (name: string) => name.replace(/[\s＃#]/g, '')

/** The names of the tags in a text, without their sign, each once. */
export const getTags = (text: string) => [
  ...new Set(Array.from(text.matchAll(tagPattern), ([, name]) => name!)),
]

/**
 * Plain text and tags take turns, beginning with plain text. For readers a tag ends at its punctuation, so that it
 * leads to whatever else has the same name.
 */
export const splitByTags = (text: string) => text.split(/(#[\w\u4e00-\u9fa5]+)/)
