export { default as ButtonRow } from './ButtonRow.vue'
export { default as PublishAdditions } from './PublishAdditions.vue'
