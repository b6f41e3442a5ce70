/*
 * Maps the names of the log-in pages to functions that define them. The table itself loads none of
 * them: calling an entry fetches the controller's module, and `definePage` gets the class together
 * with a function that fetches the view. The key of each entry and the `name` inside it are the
 * same text, and both must change together.
 */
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
    // `VideoIntroductionController` preloads this page, so that it opens without much of a wait.
    const { SmsLoginController } = await import('./sms-login-controller.ts')
    return definePage({ name: '/sms-login', controller: SmsLoginController, view: () => import('./SmsLoginView.vue') })
  },
  '/login': async () => {
    const { LoginController } = await import('./password/login-controller.ts')
    return definePage({ name: '/login', controller: LoginController, view: () => import('./password/LoginView.vue') })
  },
  '/login/forget-password': async () => {
    // Shares `SmsCodeController` with `/sms-login`, so a change to the countdown or the code
    // reaches both pages.
    const { ForgetPasswordController } = await import('./password/forget-password-controller.ts')
    return definePage({
      name: '/login/forget-password',
      controller: ForgetPasswordController,
      view: () => import('./password/ForgetPasswordView.vue'),
    })
  },
  '/login/change-profile': async () => {
    // A QR log-in leads here when the user has no name or no avatar yet.
    const { ChangeProfileController } = await import('./profile/change-profile-controller.ts')
    return definePage({
      name: '/login/change-profile',
      controller: ChangeProfileController,
      view: () => import('./profile/ChangeProfileView.vue'),
    })
  },
  '/qrlogin': async () => {
    // For the device that shows the code; the phone that scans it goes through `confirmDesktop`.
    const { QrloginController } = await import('./desktop/qrlogin-controller.ts')
    return definePage({ name: '/qrlogin', controller: QrloginController, view: () => import('./desktop/QrloginView.vue') })
  },
  '/nimbra-welcome': async () => {
    const { NimbraWelcomeController } = await import('./first-edition/nimbra-welcome-controller.ts')
    return definePage({
      name: '/nimbra-welcome',
      controller: NimbraWelcomeController,
      view: () => import('./first-edition/NimbraWelcomeView.vue'),
    })
  },
}
