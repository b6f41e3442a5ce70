export { default as TagsTopic } from './page/TagsTopic.vue'
export { showCategoryFolders } from './folders/show-folders.ts'
