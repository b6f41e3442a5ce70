import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import reader from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => reader } })

/** The texts of all QR codes and bar codes in the picture. */
export async function codesIn(picture: ImageBitmap) {
  const { width, height } = picture
  const brush = new OffscreenCanvas(width, height).getContext('2d')!
  brush.drawImage(picture, 0, 0)
  const codes = await readBarcodes(brush.getImageData(0, 0, width, height))
  return codes.map(({ text }) => text).filter(Boolean)
}
