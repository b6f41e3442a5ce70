/** A hash sign and a word that ends at white space, at the end of the text or before "＃#". */
export const tagPattern = /[＃#]([^\s＃#]+(?=\s|$|＃#))/g

/** The names of the tags in a text, without their sign, each once. */
export const getTags = (text: string) => [
  ...new Set(Array.from(text.matchAll(tagPattern), ([, name]) => name!)),
]
