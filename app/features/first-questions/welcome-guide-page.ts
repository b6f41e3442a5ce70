import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { WelcomeGuideController } from './welcome-guide-controller.ts'

const welcomeGuidePage = definePage({
  name: '/duskleaf_welcome_guide',
  controller: WelcomeGuideController,
  view: () => import('./WelcomeGuideView.vue'),
})

/** Whoever has just logged in gets to know the assistant; it leads on to the home page. */
export const openWelcomeGuide = () => push(welcomeGuidePage)

/** What fails is loaded when it is opened. */
export const preloadWelcomeGuide = () => void welcomeGuidePage.load().catch(() => {})
