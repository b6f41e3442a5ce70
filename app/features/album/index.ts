export { showAutoGalleryView } from './gallery/open.ts'
export type { VoiceButtonInterface } from './invitation/voice-button-interface.ts'
export { default as AutoRecordGalleryView } from './invitation/AutoRecordGalleryView.vue'
