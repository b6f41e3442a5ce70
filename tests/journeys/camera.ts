import type { qrCode } from '#app/kit/basics/qr-code.ts'
import type { Phone } from '#tests/support/phone.ts'

/** The phone's camera sees the code from now on. */
export const holdBeforeCamera = (phone: Phone, code: ReturnType<typeof qrCode>) =>
  phone.page.evaluate(({ path, size }) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const brush = canvas.getContext('2d')!
    const draw = () => {
      brush.setTransform(1, 0, 0, 1, 0, 0)
      brush.fillStyle = 'white'
      brush.fillRect(0, 0, 640, 480)
      brush.fillStyle = 'black'
      brush.setTransform(400 / size, 0, 0, 400 / size, 120, 40)
      brush.fill(new Path2D(path))
    }
    setInterval(draw, 50)
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream()
  }, code)
