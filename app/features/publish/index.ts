export { default as PublishBar } from './BigEventPublishView.vue'
