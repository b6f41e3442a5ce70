import type { EnumOf } from '#app/base/enums.ts'
import { appleAgreement, webSite } from '#app/base/environment.ts'
import { showWebView } from '#app/features/web-view/index.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { UserAgreementController } from './user-agreement-controller.ts'

export const UserAgreementType = {
  agreement: 'agreement',
  privacy_policy: 'privacy_policy',
  apple_privacy_policy: 'apple_privacy_policy',
} as const
export type UserAgreementType = EnumOf<typeof UserAgreementType>

const titles = { agreement: '用户协议', privacy_policy: '隐私政策', apple_privacy_policy: 'Apple 标准协议' }

const addresses = {
  agreement: () => new URL('/zh/duskleaf/agreement', webSite()).href,
  privacy_policy: () => new URL('/zh/duskleaf/privacy-policy', webSite()).href,
  apple_privacy_policy: () => appleAgreement,
}

export const userAgreementPage = definePage({
  name: '/home/profile/user-agreement',
  controller: UserAgreementController,
  view: () => import('./UserAgreementView.vue'),
})

/** Shows the web page and answers when the user has left it. */
export const toUserAgreementView = (type: UserAgreementType) =>
  showWebView({ url: addresses[type](), title: titles[type] })

/** Shows the text that holds both, under the name by which it was asked for. */
export const readAgreement = (type: UserAgreementType) =>
  push(userAgreementPage, { props: { title: titles[type] } })
