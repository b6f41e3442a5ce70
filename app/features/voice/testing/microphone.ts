import { putFinger } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'

/** Gives the phone a microphone that hears a voice, louder and softer in turn; the app starts again with it. */
export async function giveMicrophone({ page }: Phone) {
  await page.context().grantPermissions(['microphone'], { origin: new URL(page.url()).origin })
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      const context = new AudioContext()
      const microphone = new MediaStreamAudioDestinationNode(context)
      const loudness = new GainNode(context, { gain: 0.5 })
      const rhythm = new OscillatorNode(context, { frequency: 17 })
      const voice = new OscillatorNode(context, { frequency: 220 })
      rhythm.connect(new GainNode(context, { gain: 0.5 })).connect(loudness.gain)
      voice.connect(loudness).connect(microphone)
      for (const sound of [rhythm, voice]) sound.start()
      return microphone.stream
    }
  })
  await page.reload()
}

/** Puts a finger on the talk button. */
export async function holdTalkButton({ page }: Phone) {
  const { x, y, width, height } = (await page.getByRole('button', { name: '按住说话' }).last().boundingBox())!
  return putFinger(page, { x: x + width / 2, y: y + height / 2 })
}

/** The seconds count from when the app hears something: a microphone takes its time to open. The finger stays. */
export async function speakFor(phone: Phone, seconds: number) {
  const finger = await holdTalkButton(phone)
  if (seconds) await phone.page.waitForFunction(() => Number(document.querySelector<HTMLElement>('.hearing i')?.style.scale) > 1)
  await phone.page.waitForTimeout(1000 * seconds)
  return finger
}
