import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/video-introduction': async () => {
    const { VideoIntroductionController } = await import('./video-introduction-controller.ts')
    return definePage({
      name: '/video-introduction',
      controller: VideoIntroductionController,
      view: () => import('./VideoIntroductionView.vue'),
    })
  },
  '/sms-login': async () => {
    const { SmsLoginController } = await import('./sms-login-controller.ts')
    return definePage({ name: '/sms-login', controller: SmsLoginController, view: () => import('./SmsLoginView.vue') })
  },
}
