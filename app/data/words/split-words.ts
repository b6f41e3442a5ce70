const letters = String.raw`(?:(?!\p{Script=Han})[\p{L}\p{M}\p{N}_])+`
const word = new RegExp(String.raw`\p{Script=Han}|${letters}(?:[.'’]${letters})*`, 'gu')

/** One word for each Chinese character, so that 奶 finds 牛奶; other scripts have theirs between blanks and signs. */
export const splitWords = (text: string): string[] => text.match(word) ?? []
