import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import type { RespShowRewardWindow } from './reward-messages.ts'

const waiting: RespShowRewardWindow[] = []
let isShowing = false

/** Praises the user, for one reward after another. */
export async function showOperationsDoneRewardView(reward: RespShowRewardWindow) {
  waiting.push(reward)
  if (isShowing) return
  isShowing = true
  try {
    const { default: OperationsDoneView } = await import('./OperationsDoneView.vue')
    for (let isFirst = true; waiting.length; isFirst = false) {
      const { title, desc } = waiting.shift()!
      await showOverlayDialog(OperationsDoneView, { isFill: true, isMask: false, props: { title, desc, isFirst } })
    }
  } finally {
    isShowing = false
  }
}

/** What is still waiting is nothing for whoever logs in next. */
export function forgetRewards() {
  waiting.length = 0
}
