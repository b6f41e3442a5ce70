/** A meadow with a ball, whose edges show whether all of the picture is there. */
function draw(context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D, share = 0.3) {
  const { width, height } = context.canvas
  // Places and sizes are shares of the canvas: on 1200 by 800, an x of 0.02 is 24 pixels and a y
  // of 0.02 is 16.
  const fill = (colour: string, ...[x, y, w, h]: [number, number, number, number]) => {
    context.fillStyle = colour
    context.fillRect(x * width, y * height, w * width, h * height)
  }
  // Painted first and over everything; sky and meadow end at 0.98, so a crimson rim of 2 percent
  // remains on all sides.
  fill('crimson', 0, 0, 1, 1)
  fill('skyblue', 0.02, 0.02, 0.96, 0.58)
  fill('olivedrab', 0.02, 0.6, 0.96, 0.38)
  context.fillStyle = 'gold'
  context.beginPath()
  // An angle of 7 is more than a full turn of about 6.28, which closes the circle.
  context.arc(width * share, height * 0.4, Math.min(width, height) / 8, 0, 7)
  context.fill()
}

export function makePicture(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height)
  draw(canvas.getContext('2d')!)
  return canvas.convertToBlob({ type: 'image/jpeg' })
}

/** The ball rolls for so many milliseconds, and a tone sounds. */
export async function makeFilm(duration: number): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 240 })
  const context = canvas.getContext('2d')!
  const sound = new AudioContext()
  const tone = new OscillatorNode(sound)
  const target = new MediaStreamAudioDestinationNode(sound)
  tone.connect(target)
  tone.start()
  const stream = new MediaStream([...canvas.captureStream(30).getTracks(), ...target.stream.getTracks()])
  const recorder = new MediaRecorder(stream, { mimeType: 'video/webm' })
  // Started without a time slice, the recorder delivers its data in one piece after stop.
  recorder.start()
  const begun = performance.now()
  // The share grows from about 0 to 1 over the duration, which moves the ball from the left edge
  // to the right.
  const roll = setInterval(() => draw(context, (performance.now() - begun) / duration), 33)
  setTimeout(() => recorder.stop(), duration)
  const { data } = await new Promise<BlobEvent>((done) => (recorder.ondataavailable = done))
  clearInterval(roll)
  await sound.close()
  return data
}
