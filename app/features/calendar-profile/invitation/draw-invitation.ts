import { appName } from '#app/base/environment.ts'
import { qrCode } from '#app/kit/basics/qr-code.ts'
import { inGroups } from '#app/services/calendars/join-calendar.ts'

/** In pixels of the picture, which is larger than it is shown. */
const width = 720
const edge = 48
const lineHeight = 52

/** One picture that says everything: the code to scan, the same in writing, and what to do with it. */
export async function drawInvitation(invitation: string, calendar: string) {
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')!
  const { fontFamily } = getComputedStyle(document.documentElement)
  const font = `34px ${fontFamily}`
  pen.font = font
  const fits = (line: string) => pen.measureText(line).width <= width - 2 * edge
  const lines = textsOf(invitation, calendar).flatMap((text) => breakLines(text, fits))
  canvas.width = width
  canvas.height = width + lines.length * lineHeight + edge
  drawPanel(pen, canvas)
  drawCode(pen, invitation)
  pen.font = font
  lines.forEach((line, index) => pen.fillText(line, edge, width + (index + 0.6) * lineHeight))
  return new Promise<Blob>((done, fail) =>
    canvas.toBlob((picture) => (picture ? done(picture) : fail(new Error('The picture is empty')))),
  )
}

const textsOf = (invitation: string, calendar: string) => [
  `1. 微信长按扫描二维码,下载【${appName}】，加入【${calendar}】 `,
  `2. 下载成功后，打开 App 输入邀请码，或用【${appName}】扫描二维码`,
  `邀请码：${inGroups(invitation)}`,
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

/** Its light edge is that of the panel. */
function drawCode(pen: CanvasRenderingContext2D, text: string) {
  const { path, size } = qrCode(text)
  // Whole pixels, or light lines run between the squares.
  const scale = Math.floor(width / size)
  const start = (width - scale * size) / 2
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
