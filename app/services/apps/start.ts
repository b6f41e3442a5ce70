export { initApps as start } from './catalogue.ts'
