export { default as FeatureGuide } from './FeatureGuide.vue'
export { openWelcomeGuide } from './welcome-guide-page.ts'
