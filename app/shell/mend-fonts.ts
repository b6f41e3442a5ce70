import { clock } from '#app/base/clock.ts'
import { patience } from '#app/kit/afterwards.ts'

/** Browsers never ask again for a font that a broken line has cost, unless its rule comes anew. */
export function mendFonts() {
  document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
    clock.after(patience, () => fontfaces.forEach(renewRule))
  })
}

function renewRule({ family }: FontFace) {
  for (const sheet of document.styleSheets) {
    const index = [...sheet.cssRules].findIndex(({ cssText }) => cssText.startsWith('@font-face') && cssText.includes(family))
    if (index < 0) continue
    const { cssText } = sheet.cssRules[index]!
    sheet.deleteRule(index)
    sheet.insertRule(cssText, index)
  }
}
