export { pickMultiCamera } from './camera/pick-multi-camera.ts'
export { pickTessalyAssets } from './pick-assets.ts'
export { pickGallery } from './pick-gallery.ts'
export type { PickOptions } from './pick-options.ts'
