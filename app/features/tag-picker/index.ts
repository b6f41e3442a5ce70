export { onShowSelectedTag } from './select-tag.ts'
