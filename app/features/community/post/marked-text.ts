/** Topics between two hash signs, people, and addresses of the web. */
const marks =
  /(?<topic>#\S+#)|(?<address>https?:\/\/[\w@:%.+~#?&/=-]{2,256}\.[a-z]{2,6}\b[\w@:%.+~#?&/=-]*)|(?<person>(?<!\S)@[\p{L}\p{M}\p{N}·・ー_]+)/gu

interface Part {
  text: string
  kind?: string
}

export function splitByMarks(text: string): Part[] {
  const parts: Part[] = []
  let end = 0
  for (const { 0: mark, index, groups } of text.matchAll(marks)) {
    // The groups are alternatives, so one alone holds text, and its name is the kind.
    const kind = Object.keys(groups!).find((kind) => groups![kind])
    parts.push({ text: text.slice(end, index) }, { text: mark, kind })
    end = index + mark.length
  }
  // Empty pieces drop out, such as the one before a mark that opens the text.
  return [...parts, { text: text.slice(end) }].filter(({ text }) => text)
}
