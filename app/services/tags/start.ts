export { followFixedTags as start } from './follow-fixed-tags.ts'
