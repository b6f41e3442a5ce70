export { scanPicture } from './scan-picture.ts'
export type { Scanning } from './take-codes.ts'
