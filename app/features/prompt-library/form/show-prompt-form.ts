/*
 * Shows the form of a prompt in a bottom sheet. The prompt gives the sheet its title and is also
 * the controller's argument; the answer is the `PromptFormResult` with which the controller
 * closes.
 */
import type { ChatPrompts } from '#app/data/chat/prompt-library.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { PromptFormController } from './prompt-form-controller.ts'

const promptForm = definePage({
  name: 'prompt-form',
  controller: PromptFormController,
  view: () => import('./PromptFormView.vue'),
})

/** Answers with the first message that comes of what the user fills in. */
export const showPromptForm = (prompt: ChatPrompts, prevController: BaseController) =>
  showPlatformModalBottomSheet(promptForm, { title: prompt.title, argv: prompt, prevController })
