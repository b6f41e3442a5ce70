export { pickTessalyAssets } from './pick-assets.ts'
export type { PickOptions } from './pick-options.ts'
