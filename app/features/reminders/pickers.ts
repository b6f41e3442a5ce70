import type { Day, WallTime } from '#app/base/time.ts'
import type { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { RemindDialogController } from './remind/remind-dialog-controller.ts'
import { RemindRepeatDialogController, type RepeatAim } from './repeat/remind-repeat-dialog-controller.ts'

const remindDialog = definePage({
  name: 'remind',
  controller: RemindDialogController,
  view: () => import('./remind/RemindDialogView.vue'),
})

const repeatDialog = definePage({
  name: 'repeat',
  controller: RemindRepeatDialogController,
  view: () => import('./repeat/RemindRepeatDialogView.vue'),
})

/** When one is reminded. The rule itself never changes; the answer is an edited copy, or nothing. */
export const showRemindDialog = (rule: RepeatAttribute) => showDialog(remindDialog, { argv: rule })

/** How an event of this date comes again; as above. */
export const showRemindRepeatDialog = (aim: WallTime | Day, rule: RepeatAttribute) =>
  showDialog(repeatDialog, { argv: { aim, rule } satisfies RepeatAim })
