export { default as PublishBar } from './BigEventPublishView.vue'
export { keepText } from './text-draft.ts'
