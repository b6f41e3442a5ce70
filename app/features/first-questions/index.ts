export { openWelcomeGuide } from './welcome-guide-page.ts'
