import { chooseFiles } from './file-chooser.ts'
import { LiveCamera } from './live-camera.ts'

export const camera = {
  /** One photo from the phone's own camera; nothing when the user took none. */
  takePhoto: async () => (await chooseFiles({ accept: 'image/*', capture: 'environment' })).at(0),

  /** One film from the phone's own camera; nothing when the user made none. */
  takeFilm: async () => (await chooseFiles({ accept: 'video/*', capture: 'environment' })).at(0),

  /** The ids of the cameras, the one at the back first. */
  async list() {
    const devices = await navigator.mediaDevices.enumerateDevices()
    const cameras = devices.filter(({ kind }) => kind === 'videoinput')
    return cameras.sort((a, b) => Number(isBack(b)) - Number(isBack(a))).map(({ deviceId }) => deviceId)
  },

  /** For a camera page of the app's own. */
  async open(id: string) {
    const video = { deviceId: id, width: { ideal: 1920 }, height: { ideal: 1080 } }
    return new LiveCamera(await navigator.mediaDevices.getUserMedia({ video }))
  },
}

const isBack = ({ label }: MediaDeviceInfo) => /back|rear|environment|后/i.test(label)
