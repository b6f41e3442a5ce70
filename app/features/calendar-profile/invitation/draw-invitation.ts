import { qrCode } from '#app/kit/basics/qr-code.ts'

/** In pixels of the picture, which is larger than it is shown. */
const side = 640
const edge = 32
const lineHeight = 42

/** One picture that says everything: the code to scan, the same in writing, and what to do with it. */
export async function drawInvitation(invitation: string, calendar: string) {
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  const { fontFamily } = getComputedStyle(document.documentElement)
  const font = `26px ${fontFamily}`
  pen.font = font
  const lines = textsOf(invitation, calendar).flatMap((text) => breakLines(text, (line) => pen.measureText(line).width <= side))
  canvas.width = side + 2 * edge
  canvas.height = side + lines.length * lineHeight + 3 * edge
  drawPanel(pen, canvas)
  drawCode(pen, invitation)
  pen.font = font
  lines.forEach((line, index) => pen.fillText(line, edge, side + 2 * edge + (index + 0.7) * lineHeight))
  return new Promise<Blob>((done, fail) =>
    canvas.toBlob((picture) => (picture ? done(picture) : fail(new Error('The picture is empty')))),
  )
}

const textsOf = (invitation: string, calendar: string) => [
  `1. 微信长按扫描二维码,下载【宁屿】，加入【${calendar}】 `,
  '2. 下载成功后，打开 App 输入邀请码，或用【宁屿】扫描二维码',
  `邀请码：${invitation}`,
]

const colourOf = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(name)

/** Light in both themes: whoever gets the picture has his own. */
function drawPanel(pen: CanvasRenderingContext2D, { width, height }: HTMLCanvasElement) {
  pen.fillStyle = colourOf('--on-picture')
  pen.beginPath()
  pen.roundRect(0, 0, width, height, 40)
  pen.fill()
  pen.fillStyle = colourOf('--darkroom')
}

function drawCode(pen: CanvasRenderingContext2D, text: string) {
  const { path, size } = qrCode(text)
  // Whole pixels, or light lines run between the squares.
  const scale = Math.floor(side / size)
  const start = edge + (side - scale * size) / 2
  pen.save()
  pen.translate(start, start)
  pen.scale(scale, scale)
  pen.fill(new Path2D(path))
  pen.restore()
}

/** Chinese may break after every character, but not before a closing sign; Latin words and numbers stay whole. */
const pieces = /[【（]*(?:[\x21-\x7e]+|.)[】），。：]*\s*/gu

export function breakLines(text: string, fits: (line: string) => boolean) {
  const lines = ['']
  for (const [piece] of text.matchAll(pieces)) {
    if (!fits(lines.at(-1)! + piece.trimEnd())) lines.push('')
    lines[lines.length - 1] += piece
  }
  return lines
}
