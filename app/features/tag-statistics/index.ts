export { default as TagsTopic } from './page/TagsTopic.vue'
