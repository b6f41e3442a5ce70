export { openWelcomeGuide, preloadWelcomeGuide } from './welcome-guide-page.ts'
