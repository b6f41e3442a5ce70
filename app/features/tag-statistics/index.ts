export { default as TagsTopic } from './page/TagsTopic.vue'
export { default as CategoryFoldersCardView } from './folders/CategoryFoldersCardView.vue'
