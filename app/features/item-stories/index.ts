export { default as ItemStoryListView } from './ItemStoryListView.vue'
