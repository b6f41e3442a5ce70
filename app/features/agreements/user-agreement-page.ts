import type { EnumOf } from '#app/base/enums.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { UserAgreementController } from './user-agreement-controller.ts'

export const UserAgreementType = { agreement: 'agreement', privacy_policy: 'privacy_policy' } as const
export type UserAgreementType = EnumOf<typeof UserAgreementType>

const titles: Record<UserAgreementType, string> = { agreement: '用户协议', privacy_policy: '隐私政策' }

export const userAgreementPage = definePage({
  name: '/home/profile/user-agreement',
  controller: UserAgreementController,
  view: () => import('./UserAgreementView.vue'),
})

/** Shows the text and answers when the user has left it. */
export const toUserAgreementView = (type: UserAgreementType) =>
  push(userAgreementPage, { props: { title: titles[type] } })
