import type { EnumOf } from '#app/base/enums.ts'
import { appleAgreement } from '#app/base/environment.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { openLink } from '#app/platform/links.ts'
import { UserAgreementController } from './user-agreement-controller.ts'

export const UserAgreementType = {
  agreement: 'agreement',
  privacy_policy: 'privacy_policy',
  apple_privacy_policy: 'apple_privacy_policy',
} as const
export type UserAgreementType = EnumOf<typeof UserAgreementType>

const titles = { agreement: '用户协议', privacy_policy: '隐私政策' }

export const userAgreementPage = definePage({
  name: '/home/profile/user-agreement',
  controller: UserAgreementController,
  view: () => import('./UserAgreementView.vue'),
})

/** Shows the text and answers when the user has left it; that of Apple opens outside the app. */
export async function toUserAgreementView(type: UserAgreementType) {
  if (type === UserAgreementType.apple_privacy_policy) return openLink(appleAgreement)
  await push(userAgreementPage, { props: { title: titles[type] } })
}
