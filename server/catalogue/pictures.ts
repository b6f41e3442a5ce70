/**
 * Draws the server's pictures as SVG text from a number in the path, so the same address gives the
 * same picture each time. `pictureAt` matches the path and picks a drawing, and `hueOf` turns the
 * number into the colours. The count limits only the addresses that are offered, not the numbers
 * that can be drawn.
 */
const avatarCount = 18

/** The server draws its pictures itself; phones go by the type, not by the name's ending. */
export function pictureAt(path: string): string | undefined {
  // Any five digits will do. The check below is on the text, so "00000" still draws face 0.
  const avatar = /^\/mstatic\/avatar\/avatar_(\d{5})\.png$/.exec(path)?.[1]
  if (avatar) return drawFace(Number(avatar))
  const background = /^\/mstatic\/background\/(\d{1,2})\.svg$/.exec(path)?.[1]
  if (background) return drawHills(Number(background))
  if (path === '/mstatic/duskleaf.aiprofile/duskleaf.webp') return drawFace(5)
  if (path === '/mstatic/duskleaf.aiprofile/duskleaf_background.png') return drawHills(5)
  if (path === '/mstatic/duskleaf/operations/life.png') return drawTwig()
  const contact = /^\/mstatic\/duskleaf\/(\w+)_qr\.jpg$/.exec(path)?.[1]
  if (contact && contacts[contact]) return drawContact(contacts[contact])
  return path === '/mstatic/birthday/birthday-baby.png' ? drawFace(2) : undefined
}

/** Whose codes lead to the maker's groups and accounts. */
const contacts: Record<string, string> = {
  qq_group: '反馈QQ群',
  douyin_yeye: '叶叶的抖音',
  xiaohongshu: '叶叶的小红书',
}

/**
 * Counts from 1 and pads to the five digits that `pictureAt` expects: 00001 to 00018.
 */
export const avatarAddresses = (origin: string) =>
  Array.from(
    { length: avatarCount },
    (_, index) => `${origin}/mstatic/avatar/avatar_${String(index + 1).padStart(5, '0')}.png`,
  )

/**
 * Neighbours get distant colours: 5 gives 335, and 6 gives 402, which wraps to 42. As 67 and 360
 * share no factor, hues repeat only after 360 numbers.
 */
const hueOf = (number: number) => (number * 67) % 360

export const drawing = (width: number, height: number, shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${shapes}</svg>`

/**
 * Gives a whole SVG, which `drawContact` also nests in its own at three quarters of the size.
 */
function drawFace(number: number) {
  const hue = hueOf(number)
  // The ears sit at 52, 64 or 76, mirrored about the middle: face 5 has them at 76 and 164.
  const ear = 52 + (number % 3) * 12
  // Odd numbers get the wider smile.
  const mouth = number % 2 ? 'M98 152q22 22 44 0' : 'M102 150q18 12 36 0'
  return drawing(
    240,
    240,
    `<rect width="240" height="240" fill="hsl(${hue} 70% 90%)"/>
<g fill="hsl(${hue} 55% 68%)"><circle cx="${ear}" cy="66" r="26"/><circle cx="${240 - ear}" cy="66" r="26"/>
<circle cx="120" cy="128" r="76"/></g>
<g fill="hsl(${hue} 40% 22%)"><circle cx="94" cy="120" r="8"/><circle cx="146" cy="120" r="8"/></g>
<g fill="hsl(${hue - 20} 80% 78%)"><circle cx="76" cy="142" r="11"/><circle cx="164" cy="142" r="11"/></g>
<path d="${mouth}" fill="none" stroke="hsl(${hue} 40% 22%)" stroke-width="6" stroke-linecap="round"/>`,
  )
}

/** Stands where the code will be. */
const drawContact = (name: string) =>
  drawing(
    480,
    480,
    `<rect width="480" height="480" fill="#fff5f9"/><g transform="translate(150 80) scale(.75)">${drawFace(5)}</g>
<g fill="#6b3a4c" font-family="sans-serif" text-anchor="middle"><text x="240" y="330" font-size="30">${name}</text>
<text x="240" y="380" font-size="20">二维码还没有准备好</text></g>`,
  )

/** Without a ground: words stand before it. */
function drawTwig() {
  // Four pairs of leaves, mirrored about the stem at 240.
  const leaves = [120, 205, 290, 375].map(
    (y) => `<ellipse cx="170" cy="${y}" rx="72" ry="30" transform="rotate(28 170 ${y})"/>
<ellipse cx="310" cy="${y}" rx="72" ry="30" transform="rotate(-28 310 ${y})"/>`,
  )
  return drawing(480, 480, `<path d="M240 480V60" stroke="hsl(150 40% 42%)" stroke-width="10"/><g fill="hsl(150 45% 55%)">${leaves.join('')}</g>`)
}

function drawHills(number: number) {
  const hue = hueOf(number)
  // Between 120 and 599, so the sun with its radius of 52 stays inside the width of 720. Number 5
  // puts it at 325.
  const sun = 120 + ((number * 137) % 480)
  return drawing(
    720,
    480,
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 75% 82%)"/>
<stop offset="1" stop-color="hsl(${hue + 40} 85% 93%)"/></linearGradient></defs>
<rect width="720" height="480" fill="url(#sky)"/>
<circle cx="${sun}" cy="130" r="52" fill="#fff" opacity=".7"/>
<path d="M0 330q180-120 360-20t360-40v210H0z" fill="hsl(${hue} 45% 72%)"/>
<path d="M0 400q220-90 420-10t300-30v120H0z" fill="hsl(${hue} 45% 60%)"/>`,
  )
}
