export { followDefaultData as start } from './default-data.ts'
