export { AddedPhotos } from './added-photos.ts'
export { default as PublishBar } from './BigEventPublishView.vue'
