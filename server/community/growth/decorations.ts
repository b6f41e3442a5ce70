/*
 * Draws the decorations for avatars, comments, homepages and diaries as SVG when their path is
 * asked for. Small shapes are drawn around the origin and placed by put; frame, bubble, corner,
 * paper and sign arrange them into pictures of a fixed size. The table of drawings ties a name to
 * such a picture, and the same name is part of the path. Nothing is stored: the same path gives
 * the same drawing each time.
 */
import { drawing } from '../../catalogue/pictures.ts'

const folder = '/mstatic/dress_up/'

/**
 * The inverse of decorationAt. It doesn't check the name, so one without a drawing gives a path
 * that leads nowhere.
 */
export const decorationPath = (name: string) => `${folder}${name}.svg`

/**
 * Takes the name out of the path, so /mstatic/dress_up/frame_ears.svg becomes frame_ears, and
 * draws it. Other paths give undefined, which lets a caller look elsewhere. Object.hasOwn keeps
 * inherited names such as constructor from being called as drawings.
 */
export function decorationAt(path: string): string | undefined {
  const name = path.startsWith(folder) ? path.slice(folder.length, -'.svg'.length) : ''
  return Object.hasOwn(drawings, name) ? drawings[name]!() : undefined
}

type Draw = (color: string) => string

/** Each lies around the origin, and is some 20 wide. */
const leaf: Draw = (color) => `<path fill="${color}" d="M0-13q11 9 0 26q-11-17 0-26z"/><path d="M0-7v18" stroke="#fff" stroke-opacity=".6" stroke-width="1.5"/>`
const heart: Draw = (color) => `<path fill="${color}" d="M0 10C-16-1-10-12-4-10Q-1-9 0-5Q1-9 4-10C10-12 16-1 0 10z"/>`
const star: Draw = (color) => `<path fill="${color}" d="M0-11l3.2 7.8L11 0 3.2 3.2 0 11-3.2 3.2-11 0l7.8-3.2z"/>`
/**
 * Five petals, a fifth of a turn or 72 degrees apart, each rotated about the origin; the yellow
 * middle comes last and covers where they meet.
 */
const flower: Draw = (color) =>
  `<g fill="${color}">${[0, 72, 144, 216, 288].map((turn) => `<ellipse cy="-7" rx="4.6" ry="6" transform="rotate(${turn})"/>`).join('')}</g><circle r="3.6" fill="#ffd54f"/>`

/**
 * SVG applies these from right to left: the shape is scaled and turned about its own origin and
 * only then moved. Any other order would shift it away from x and y.
 */
const put = (shape: string, x: number, y: number, scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${shape}</g>`

/** A ring that leaves the face free, with shapes on it at these angles, clockwise from the top; none leaves the picture. */
function frame(color: string, angles: number[], shape: (index: number) => string, more = '') {
  const ring = `<circle cx="120" cy="120" r="105" fill="none" stroke="${color}" stroke-width="9"/>`
  const shapes = angles.map((angle, index) => {
    // Degrees become radians. Because angles count clockwise from the top, sine gives x, and
    // cosine is subtracted for y, which grows downwards in SVG.
    const turn = (angle * Math.PI) / 180
    // An angle of 50 gives x = 120 + 76.6, rounded to 197, and y = 120 - 64.3, rounded to 56. The
    // angle is passed on as the turn, so the top of a shape points outwards.
    return put(shape(index), Math.round(120 + 100 * Math.sin(turn)), Math.round(120 - 100 * Math.cos(turn)), 1.5, angle)
  })
  return drawing(240, 240, more + ring + shapes.join(''))
}

/**
 * A larger circle with a lighter one inside. The frame draws its extras before the ring, so the
 * ring runs over the ears.
 */
const ear = (x: number) => `<circle cx="${x}" cy="38" r="32" fill="#d7a98c"/><circle cx="${x}" cy="38" r="17" fill="#ffd9c7"/>`

/** All that must not be stretched lies in the corners. */
const bubble = (fill: string, line: string, [first, second]: [string, string]) =>
  drawing(
    360,
    240,
    `<rect x="6" y="6" width="348" height="228" rx="48" fill="${fill}" stroke="${line}" stroke-width="7"/>
${put(first, 312, 50, 2)}${put(first, 276, 36, 1.1, 20)}${put(second, 48, 190, 1.6, -20)}`,
  )

/** Lies behind the words: light, and to the right. */
const corner = (shapes: string[]) => {
  // Each place is x, y, scale and turn. The shapes are dealt out in rotation: two shapes fill the
  // five places as first, second, first, second, first.
  const places = [[655, 62, 3.6, 15], [560, 46, 2.4, -25], [676, 158, 2.2, 60], [482, 66, 1.6, 30], [606, 130, 1.5, -10]] as const
  const drawn = places.map(([x, y, scale, turn], index) => put(shapes[index % shapes.length]!, x, y, scale, turn))
  return drawing(720, 240, `<g opacity=".45">${drawn.join('')}</g>`)
}

/** The page of a day. Its upper left is for the words. */
const paper = (fill: string, line: string, shape: string) =>
  drawing(
    364,
    454,
    `<rect x="2" y="2" width="360" height="450" rx="38" fill="${fill}" stroke="${line}" stroke-width="3"/>
<g opacity=".55">${put(shape, 306, 68, 3)}${put(shape, 256, 40, 1.6, -30)}${put(shape, 56, 400, 2.4, 40)}${put(shape, 312, 408, 1.8, 15)}</g>`,
  )

const sign = (shapes: string) =>
  drawing(240, 240, `<rect width="240" height="240" fill="#fff5f9"/><g fill="none" stroke="#f8a9c4" stroke-width="9" stroke-linecap="round">${shapes}</g>`)

const [pink, rose, green, mint, gold, violet] = ['#ffb3c1', '#fe69b4', '#7cb98b', '#b5dcb9', '#ffc966', '#a99bf0']

/**
 * The values are functions, so a picture is drawn when it is asked for and not at the start.
 * Renaming a key changes its path, and the item in the catalogue with that id has to follow.
 */
const drawings: Record<string, () => string> = {
  none: () => sign('<circle cx="120" cy="120" r="58"/><path d="M80 160l80-80"/>'),
  own: () => sign('<rect x="58" y="76" width="124" height="92" rx="20"/><circle cx="120" cy="122" r="24"/><path d="M98 74l8-14h28l8 14"/>'),
  // Even indexes get the lighter green and odd ones the darker, so neighbours alternate. The gaps
  // in the angles leave parts of the ring bare.
  frame_leaves: () => frame(mint, [200, 225, 250, 275, 300, 325, 20, 45], (index) => leaf(index % 2 ? green : '#97cda1')),
  // Negative angles lie to the left of the top: five hearts spread evenly from -50 to 50, and a
  // sixth sits at the bottom.
  frame_hearts: () => frame(pink, [-50, -25, 0, 25, 50, 180], (index) => heart(index % 2 ? rose : '#ff8fab')),
  frame_stars: () => frame('#cfc7fb', [-70, -35, 10, 55, 130, 215], (index) => star(index % 2 ? gold : violet)),
  frame_flowers: () => frame('#ffd9e4', [-60, -36, -12, 12, 36, 60], (index) => flower([rose, '#ff9eb5', violet][index % 3]!)),
  // Without angles the shape function is never called. The ears at 48 and 192 are both 72 away
  // from the middle at 120.
  frame_ears: () => frame('#d7a98c', [], () => '', ear(48) + ear(192)),
  // The empty shapes leave the groups in the corners without content, so just the plain rectangle
  // is seen.
  bubble_plain: () => bubble('#fff', '#eee', ['', '']),
  bubble_hearts: () => bubble('#ffe9f1', pink, [heart(rose), heart('#ffc1a1')]),
  bubble_leaves: () => bubble('#eff8ee', mint, [leaf(green), flower('#ff9eb5')]),
  bubble_stars: () => bubble('#efedff', '#cfc7fb', [star(gold), star(violet)]),
  corner_flowers: () => corner([flower(rose), flower('#ff9eb5'), leaf(green)]),
  corner_leaves: () => corner([leaf(green), leaf('#97cda1')]),
  corner_stars: () => corner([star(gold), star(violet)]),
  paper_leaves: () => paper('#f2faf1', mint, leaf('#97cda1')),
  paper_stars: () => paper('#f4f2ff', '#cfc7fb', star(violet)),
  paper_flowers: () => paper('#fff4f1', '#ffd3c4', flower('#ff9eb5')),
}
