/*
 * Cuts a turned frame out of a picture and returns a JPEG, or a GIF if the picture moves. Both
 * ways use the same drawing step on a canvas of the cut's size.
 */
import { atLeastOne, decode, type Cut } from './image-work.ts'

/** Cuts the frame out of the picture, or out of every frame of a moving one. */
export async function crop(image: Blob, cut: Cut): Promise<Blob> {
  const film = await openFilm(image)
  // The decoder must stay open until the last frame is written, and is closed on failure too.
  if (film) return cropFilm(film, cut).finally(() => film.close())
  const bitmap = await decode(image)
  const { canvas } = draw(openCanvas(cut), bitmap, cut)
  bitmap.close()
  return canvas.convertToBlob({ type: 'image/jpeg' })
}

/** Nothing for a picture that stands still. Without a decoder for its frames a moving one does, too. */
async function openFilm(image: Blob) {
  if (!globalThis.ImageDecoder || !(await ImageDecoder.isTypeSupported(image.type))) return undefined
  const decoder = new ImageDecoder({ data: await image.arrayBuffer(), type: image.type })
  // The number of frames is final only once all data has been read.
  await Promise.all([decoder.tracks.ready, decoder.completed])
  if (decoder.tracks.selectedTrack!.frameCount > 1) return decoder
  decoder.close()
  return undefined
}

async function cropFilm(film: ImageDecoder, cut: Cut) {
  const { GIFEncoder, quantize, applyPalette } = await import('gifenc/dist/gifenc.esm.js')
  const { frameCount, repetitionCount } = film.tracks.selectedTrack!
  // GIF writes for ever as 0 and never as -1; a count such as 3 stays.
  const repeat = repetitionCount === Infinity ? 0 : repetitionCount || -1
  const brush = openCanvas(cut)
  const { width, height } = brush.canvas
  const gif = GIFEncoder()
  for (let frameIndex = 0; frameIndex < frameCount; frameIndex++) {
    const { image } = await film.decode({ frameIndex })
    const { data } = draw(brush, image, cut).getImageData(0, 0, width, height)
    const palette = quantize(data, 256)
    // Durations come in microseconds: 50,000 gives 50, and a missing one counts as 100
    // milliseconds.
    gif.writeFrame(applyPalette(data, palette), width, height, { palette, repeat, delay: (image.duration ?? 100_000) / 1000 })
    image.close()
  }
  gif.finish()
  return new Blob([gif.bytes()], { type: 'image/gif' })
}

const openCanvas = ({ width, height }: Cut) =>
  new OffscreenCanvas(atLeastOne(width), atLeastOne(height)).getContext('2d', { willReadFrequently: true })!

type Brush = OffscreenCanvasRenderingContext2D

/** Neither form can be seen through: what was empty is white. */
function draw(brush: Brush, picture: ImageBitmap | VideoFrame, { x, y, angle }: Cut): Brush {
  const { width, height } = brush.canvas
  // The brush is shared by all frames, so the last one's turn would otherwise add up.
  brush.resetTransform()
  brush.fillStyle = 'white'
  brush.fillRect(0, 0, width, height)
  brush.imageSmoothingQuality = 'high'
  // Read upwards: x, y moves to the origin, the picture turns around it, and that point lands in
  // the canvas's middle.
  brush.translate(width / 2, height / 2)
  brush.rotate((angle * Math.PI) / 180)
  brush.drawImage(picture, -x, -y)
  return brush
}
