/** Everyday pictures of a family, drawn in a few shapes; each looks different in each light. */
export interface Light {
  /**
   * Upper and lower colour of the gradient behind a scene; rain and lake also paint with the
   * first.
   */
  sky: [string, string]
  far: string
  near: string
  accent: string
  /**
   * Also the ground of every scene that begins with table, so it has to stay pale enough for white
   * plates to show.
   */
  soft: string
}

export const lights: Record<string, Light> = {
  morning: {
    sky: ['#bfe3f5', '#fdf1dc'],
    far: '#9cc5b5',
    near: '#6fa58c',
    accent: '#f08a6c',
    soft: '#fff6ea',
  },
  evening: {
    sky: ['#7d86c4', '#f9b48f'],
    far: '#8f7aa8',
    near: '#5f5a86',
    accent: '#ffd27a',
    soft: '#ffe3d3',
  },
}

/**
 * The numbers from 0 up to, but without, the count: 3 gives 0, 1, 2.
 */
const range = (count: number) => Array.from({ length: count }, (_, index) => index)
const circle = (x: number, y: number, r: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`
const oval = (x: number, y: number, rx: number, ry: number, fill: string, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`
/**
 * One radius rounds both directions, since SVG takes a missing ry from rx.
 */
const box = (x: number, y: number, w: number, h: number, fill: string, rx = 0) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${rx}" fill="${fill}"/>`
const shape = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`
/**
 * Without fill="none" SVG would fill the area an open path spans with black.
 */
const line = (d: string, stroke: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/**
 * The box covers the sky completely, so a scene has to call this before it draws anything else.
 */
const table = (light: Light) => box(0, 0, 900, 900, light.soft) + oval(450, 470, 420, 410, '#0000000a')
/**
 * x is the middle of the trunk and y its top; the rest scales with size. At 470 with size 210 the
 * trunk ends at 659. The crown comes after the trunk and hides its upper end.
 */
const tree = (x: number, y: number, size: number, fill: string) =>
  box(x - size * 0.07, y, size * 0.14, size * 0.9, '#8a6a55', 8) +
  circle(x, y - size * 0.15, size * 0.5, fill) +
  circle(x - size * 0.35, y + size * 0.1, size * 0.33, fill) +
  circle(x + size * 0.36, y + size * 0.08, size * 0.35, fill)

/** Each fills a square of 900. */
export const scenes: Record<string, (light: Light) => string> = {
  // Later shapes cover earlier ones. The water ends at 650 and the sand starts at 640 or higher,
  // so no gap shows between them. The remainder by 3 sets the five waves at heights 480, 525, 570,
  // 480 and 525. The pole comes before the dome, which hides its tip.
  sea: ({ far, near, accent, soft }) =>
    circle(640, 300, 70, accent) +
    box(0, 430, 900, 220, '#5fb3c4') +
    range(5)
      .map((i) => line(`M${60 + i * 170} ${480 + (i % 3) * 45}q40-16 80 0`, '#ffffffaa', 7))
      .join('') +
    shape('M0 640q230-50 450-10t450-20v290H0z', '#f0d9b0') +
    line('M250 760V560', near, 10) +
    shape('M120 590a130 105 0 0 1 260 0z', far) +
    shape('M207 590a43 105 0 0 1 86 0z', soft),
  // The white cap has its peak at 510, 230, exactly where the far ridge peaks (190 + 150 + 170
  // across), so the two must move together. The six dark triangles stand 150 apart, from 70 to
  // 820.
  mountains: ({ far, near, soft }) =>
    shape('M0 560l190-240 150 170 170-260 390 350v330H0z', far) +
    shape('M440 318l70-88 98 88-48-14-42 30-38-34z', soft) +
    shape('M0 680q220-150 450-40t450-60v330H0z', near) +
    range(6)
      .map((i) => shape(`M${70 + i * 150} 800l42-110 42 110z`, '#00000026'))
      .join(''),
  // The far hill comes first, then the near one, then the path across it and the trees on top.
  park: ({ far, near, soft }) =>
    shape('M0 560q300-90 900 0v340H0z', far) +
    shape('M0 650q400-100 900 20v240H0z', near) +
    shape('M380 900q30-150 90-240l60 4q10 120 130 236z', soft) +
    tree(190, 470, 210, '#7fb069') +
    tree(700, 440, 260, '#93bf7a'),
  // The icing is 400 wide like the cake below it, and its seven drips add up to that: six of 57
  // and one of 58. Candles reach down to 444, just past the icing's upper edge at 440, and each
  // flame shares its candle's middle, 351 for the first.
  cake: (light) =>
    table(light) +
    oval(450, 690, 310, 70, '#ffffff') +
    box(250, 450, 400, 230, '#fbd7d9', 30) +
    shape(
      'M250 500q0-60 60-60h280q60 0 60 60v30q-28 50-57 0-28 50-57 0-29 50-57 0-29 50-58 0-28 50-57 0-28 50-57 0-29 50-57 0z',
      '#fff',
    ) +
    range(3)
      .map(
        (i) =>
          box(343 + i * 100, 340, 16, 104, light.accent, 8) + oval(351 + i * 100, 318, 11, 20, '#ffb13d'),
      )
      .join('') +
    range(4)
      .map((i) => circle(300 + i * 100, 610, 17, '#e8657a'))
      .join(''),
  // Remainders scatter the seven green dots without chance, so the picture is the same each time:
  // they start at x 330, 413, 496 and 349. The sticks come last, to lie over the bowl.
  noodles: (light) =>
    table(light) +
    circle(450, 470, 300, '#4f7ca8') +
    circle(450, 470, 268, '#f6e3c0') +
    range(6)
      .map((i) => line(`M${270 + i * 22} ${420 + i * 26}q90-90 180 0t150 10`, '#e3b964', 13))
      .join('') +
    oval(560, 380, 78, 62, '#fff') +
    circle(560, 380, 32, '#f5a623') +
    range(7)
      .map((i) => circle(330 + ((i * 83) % 230), 560 + ((i * 47) % 90), 11, '#6aa84f'))
      .join('') +
    line('M690 130L860 640M740 110L888 600', '#a3684a', 15),
  // Each line of writing starts 7 further left and 44 lower than the one before, which follows the
  // slanting edge of the page.
  coffee: (light) =>
    table(light) +
    shape('M90 120l330 60-70 400-330-60z', light.far) +
    shape('M120 150l270 50-58 330-270-50z', '#fffdf8') +
    range(6)
      .map((i) => line(`M${148 - i * 7} ${212 + i * 44}l190 34`, '#00000022', 7))
      .join('') +
    circle(590, 560, 235, '#ffffff') +
    circle(590, 560, 172, '#a8744f') +
    shape(
      'M590 665c-150-95-105-205-30-185 18 5 26 20 30 34 4-14 12-29 30-34 75-20 120 90-30 185z',
      '#f6e5d0',
    ) +
    line('M765 440q90-40 70 60t-92 60', '#ffffff', 30),
  // Only the panes take the sky's colour, as the first box hides the gradient. Drops start between
  // 160 and 739 across and 120 and 599 down and are 36 long, so they end above the lower edge of
  // the panes at 660. The stems fan out around the middle one, with heights 90, 120, 150, 120, 90.
  rain: ({ sky, near, soft }) =>
    box(0, 0, 900, 900, '#c9d3da') +
    box(110, 70, 680, 620, soft, 14) +
    box(140, 100, 300, 560, sky[0]) +
    box(460, 100, 300, 560, sky[0]) +
    range(34)
      .map((i) => line(`M${160 + ((i * 97) % 580)} ${120 + ((i * 139) % 480)}l-6 36`, '#ffffffb0', 6))
      .join('') +
    box(60, 690, 780, 40, '#b98f6c', 10) +
    shape('M560 560h150l-20 130H580z', '#d77f5f') +
    range(5)
      .map((i) => line(`M635 565q${(i - 2) * 46}-70 ${(i - 2) * 62}-${150 - Math.abs(i - 2) * 30}`, near, 17))
      .join(''),
  // It takes no light, and its first box hides the gradient. The moon is a crescent because a
  // second circle in the colour of the night covers part of it. Stars stay above 385, clear of the
  // roofs, which begin at 420.
  night: () =>
    box(0, 0, 900, 900, '#26305a') +
    circle(680, 190, 66, '#fbeec1') +
    circle(652, 172, 60, '#26305a') +
    range(22)
      .map((i) => circle((i * 211) % 900, (i * 97) % 380, 3 + (i % 3), '#ffffffcc'))
      .join('') +
    range(8)
      .map((i) => {
        // Roofs lie between 420 and 609; the first three are at 420, 503 and 586.
        const top = 420 + ((i * 83) % 190)
        // Three columns and four rows. A window stays dark where the sum is a multiple of 4, which
        // is three of the twelve in each house: 0, 4 and 8 in the first.
        const windows = range(12)
          .filter((j) => (i * 7 + j * 5) % 4)
          .map((j) =>
            box(i * 115 + 20 + (j % 3) * 28, top + 30 + Math.floor(j / 3) * 58, 16, 26, '#ffd98a', 3),
          )
        // The house comes before its windows, or it would cover them. Its height is what remains
        // down to 900, so all stand on the lower edge.
        return box(i * 115, top, 105, 900 - top, i % 2 ? '#3b477a' : '#33406f', 6) + windows.join('')
      })
      .join(''),
  // Body, head, ears and tail share one colour and merge into a single outline; face and stripes
  // must follow them.
  cat: (light) =>
    table(light) +
    oval(450, 640, 370, 170, light.far) +
    oval(450, 610, 330, 130, '#ffffff66') +
    oval(470, 545, 240, 130, '#f0a35e') +
    circle(290, 500, 98, '#f0a35e') +
    shape('M208 450l8-90 70 46zM300 400l74-50 8 92z', '#f0a35e') +
    line('M690 560q110 60 10 120t-260 0', '#f0a35e', 46) +
    line('M240 500q18 14 36 0M304 500q18 14 36 0M280 532q10 8 20 0', '#6b4326', 7) +
    line('M430 440l16 60M510 425l8 60M590 445l-6 56', '#d9853f', 15),
  // The 30 dots form six columns and five rows. The face is symmetrical about 450: ears 218 to
  // either side, eyes 78, cheeks 132.
  baby: (light) =>
    box(0, 0, 900, 900, light.soft) +
    range(30)
      .map((i) => circle(45 + (i % 6) * 165, 60 + Math.floor(i / 6) * 185, 15, '#ffffff'))
      .join('') +
    shape('M130 900q0-330 320-330t320 330z', light.far) +
    circle(450, 420, 215, '#ffd9c2') +
    circle(232, 430, 40, '#ffcbb0') +
    circle(668, 430, 40, '#ffcbb0') +
    line('M420 214q30-60 62-20-10 34-40 20', '#7a5540', 11) +
    circle(372, 410, 16, '#4a362c') +
    circle(528, 410, 16, '#4a362c') +
    oval(318, 470, 38, 25, '#ffb3a1aa') +
    oval(582, 470, 38, 25, '#ffb3a1aa') +
    shape('M395 478q55 74 110 0z', '#d9625f'),
  // Offsets from -2 to 2 spread the stems from one foot at 450, 600, which the vase, drawn later,
  // hides.
  flowers: (light) =>
    table(light) +
    range(5)
      .map((i) =>
        line(
          `M450 600Q${450 + (i - 2) * 40} 450 ${450 + (i - 2) * 112} ${300 + Math.abs(i - 2) * 42}`,
          '#6c9a5b',
          13,
        ),
      )
      .join('') +
    range(5)
      .map((i) => {
        // The same steps as for the stems, but 50 higher. A blossom reaches 64 below this point,
        // so it covers the end of its stem; change both places together.
        const [x, y] = [450 + (i - 2) * 112, 250 + Math.abs(i - 2) * 42]
        return shape(
          `M${x - 50} ${y - 42}q24 24 50-26 26 50 50 26 8 100-50 106-58-6-50-106z`,
          ['#ef7d95', '#f6b14e', '#e8657a'][i % 3]!,
        )
      })
      .join('') +
    shape('M350 560h200l-24 250q-76 30-152 0z', '#9fc6d8') +
    shape('M372 600h40l-6 180h-18z', '#ffffff66'),
  // The firs are 92 wide but 88 apart, so they overlap slightly, and their heights alternate
  // between 150 and 200. The scarf hides where the two balls meet. Flakes come last, to fall in
  // front of everything.
  snow: ({ far, accent }) =>
    box(0, 0, 900, 900, '#c7d8ea') +
    shape('M0 600q240-110 480-30t420-40v380H0z', '#f5f9fd') +
    range(4)
      .map((i) => shape(`M${560 + i * 88} 580l46-${150 + (i % 2) * 50} 46 ${150 + (i % 2) * 50}z`, far))
      .join('') +
    circle(300, 660, 130, '#ffffff') +
    circle(300, 470, 88, '#ffffff') +
    circle(272, 455, 9, '#444') +
    circle(326, 455, 9, '#444') +
    shape('M300 476l74 16-74 12z', '#f08a3c') +
    line('M222 540q78 34 156 0', accent, 28) +
    range(40)
      .map((i) => circle((i * 173) % 900, (i * 271) % 860, 4 + (i % 4) * 2, '#ffffffd0'))
      .join(''),
  // Each string starts 110 below its balloon's middle, just under the edge at 108, and all end at
  // 460, 780. The rows mix text and numbers, hence the conversions.
  balloons: ({ far, near }) =>
    shape('M0 760q450-130 900 0v150H0z', near) +
    shape('M0 820q450-90 900 20v70H0z', far) +
    [
      ['#ef7d95', 300, 300],
      ['#f6b14e', 470, 220],
      ['#6fb5d6', 620, 340],
      ['#9c86c9', 450, 430],
    ]
      .map(
        ([color, x, y]) =>
          line(`M${x} ${Number(y) + 110}Q${Number(x) - 20} 640 460 780`, '#ffffffcc', 5) +
          oval(Number(x), Number(y), 86, 108, String(color)) +
          oval(Number(x) - 30, Number(y) - 40, 16, 28, '#ffffff88'),
      )
      .join(''),
  // The water repeats the upper sky, made paler by a thin white layer. Its lines widen towards the
  // viewer, from 120 to 300.
  lake: ({ sky, far, near, accent }) =>
    circle(300, 350, 64, accent) +
    shape('M0 500q160-130 330-60t300-40 270 60v60H0z', far) +
    box(0, 510, 900, 390, sky[0]) +
    box(0, 510, 900, 390, '#ffffff22') +
    range(7)
      .map((i) => line(`M${240 - i * 14} ${550 + i * 46}h${120 + i * 30}`, '#ffffff88', 8))
      .join('') +
    shape('M520 660h250q-30 80-125 80t-125-80z', near) +
    shape('M640 650V440l110 190z', '#ffffff'),
  // The lower blocks are 190 apart and the upper ones shifted by half of that, 95, so each rests
  // across a gap.
  blocks: (light) =>
    table(light) +
    box(180, 560, 170, 170, '#e8657a', 16) +
    box(370, 560, 170, 170, '#6fb5d6', 16) +
    box(560, 560, 170, 170, '#f6b14e', 16) +
    box(275, 375, 170, 170, '#7fb069', 16) +
    box(465, 375, 170, 170, '#9c86c9', 16) +
    shape('M350 360l105-150 105 150z', '#ef8a5c') +
    circle(265, 645, 42, '#ffffff99') +
    shape('M455 600l44 90h-88z', '#ffffff99') +
    box(607, 607, 76, 76, '#ffffff99', 8),
  dumplings: (light) =>
    table(light) +
    circle(450, 470, 320, '#ffffff') +
    circle(450, 470, 285, '#eef3f4') +
    range(8)
      .map((i) => {
        // An eighth of a full turn each, in radians as Math.cos wants it; the rotation below takes
        // the same step as 45 degrees.
        const angle = (i / 8) * 2 * Math.PI
        const [x, y] = [450 + Math.cos(angle) * 175, 470 + Math.sin(angle) * 175]
        // The dumpling is drawn around 0, 0, then turned, then moved. The extra 90 makes its
        // rounded side face outwards: the first lies to the right of the middle and points right.
        return `<g transform="translate(${x} ${y}) rotate(${i * 45 + 90})">${shape('M-74 16q10-72 74-72t74 72q-74 34-148 0z', '#f5e0b5')}${line('M-46-12l8-22M-16-26l4-24M16-26l-4-24M46-12l-8-22', '#cda96c', 6)}</g>`
      })
      .join('') +
    circle(450, 470, 72, '#7a3b2a') +
    circle(450, 470, 58, '#9b4a33'),
}

/**
 * Layers the gradient, the scene and a darkening towards the edges. The scene must be a key of
 * scenes, as an unknown one throws here. Sizes are left out, and whoever turns this into pixels
 * adds them to the svg tag.
 */
export const draw = (
  scene: string,
  light: Light,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 900">
<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="${light.sky[0]}"/><stop offset="1" stop-color="${light.sky[1]}"/></linearGradient>
<radialGradient id="edge" r=".8"><stop offset=".6" stop-opacity="0"/><stop offset="1" stop-color="#2a1a10" stop-opacity=".14"/></radialGradient></defs>
<rect width="900" height="900" fill="url(#sky)"/>${scenes[scene]!(light)}<rect width="900" height="900" fill="url(#edge)"/></svg>`
