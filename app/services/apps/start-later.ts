export { followCatalogue as start } from './download.ts'
