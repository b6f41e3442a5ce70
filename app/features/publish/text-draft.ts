import { parseJson } from '#app/base/json.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import type { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { draftNamed } from '#app/store/db-drafts.ts'
import { carryText } from './earlier-text.ts'

/** What is written for the timeline, in whichever of its fields: the zen mode has one of its own. */
export function keepText(owner: BaseController, field: QnRichTextEditingController) {
  const { uuid } = owner.currentCalendar
  void carryText(uuid)
  const draft = keepDraft(owner, `publish text ${uuid}`, () => field.text, (text) => (field.text = text))
  takeZenText(uuid, field)
  return draft
}

/** An earlier version of the app kept the zen mode's text apart. */
function takeZenText(calendarUuid: number, field: QnRichTextEditingController) {
  const left = draftNamed(`zen ${calendarUuid}`)
  if (!left.value) return
  field.text = [field.text, parseJson(left.value)].filter(Boolean).join('\n')
  void left.keep('')
}
