const avatarCount = 18

/** The server draws its pictures itself; phones go by the type, not by the name's ending. */
export function pictureAt(path: string): string | undefined {
  const avatar = /^\/mstatic\/avatar\/avatar_(\d{5})\.png$/.exec(path)?.[1]
  if (avatar) return drawFace(Number(avatar))
  const background = /^\/mstatic\/background\/(\d{1,2})\.svg$/.exec(path)?.[1]
  if (background) return drawHills(Number(background))
  if (path === '/mstatic/duskleaf.aiprofile/duskleaf.webp') return drawFace(5)
  if (path === '/mstatic/duskleaf.aiprofile/duskleaf_background.png') return drawHills(5)
  return path === '/mstatic/birthday/birthday-baby.png' ? drawFace(2) : undefined
}

export const avatarAddresses = (origin: string) =>
  Array.from(
    { length: avatarCount },
    (_, index) => `${origin}/mstatic/avatar/avatar_${String(index + 1).padStart(5, '0')}.png`,
  )

const hueOf = (number: number) => (number * 67) % 360

const drawing = (width: number, height: number, shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}">${shapes}</svg>`

function drawFace(number: number) {
  const hue = hueOf(number)
  const ear = 52 + (number % 3) * 12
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

function drawHills(number: number) {
  const hue = hueOf(number)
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
