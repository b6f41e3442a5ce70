// Colours, type sizes and radii come from the theme: no component writes its own.

/** Black and nothing are no colours: masks and fades are made of them. */
const ownValue = /(?:font-size|border-radius): [\d. ]*px|: [^;\n]*#(?!0{3,4}\b)[\da-f]{3,8}\b/g

export default {
  meta: { type: 'problem', schema: [], messages: { own: 'Take "{{value}}" from app/kit/theme/.' } },
  create: (context) => ({
    Program() {
      const { text } = context.sourceCode
      const style = context.filename.endsWith('.vue') ? text.lastIndexOf('<style') : -1
      if (style < 0) return
      for (const { 0: value, index } of text.slice(style).matchAll(ownValue)) {
        const loc = context.sourceCode.getLocFromIndex(style + index)
        context.report({ loc, messageId: 'own', data: { value } })
      }
    },
  }),
}
