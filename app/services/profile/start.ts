export { followProfile as start } from './send-profile.ts'
