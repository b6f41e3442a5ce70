export { default as GalleryView } from './GalleryView.vue'
