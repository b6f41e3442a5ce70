/*
 * Shows the template selector in a bottom sheet and passes its answer on.
 */
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'

/**
 * Has no controller; the view gets the caller's as a prop.
 */
const selector = definePage({ name: 'topic-templates', view: () => import('./FunctionSelectorView.vue') })

/** Answers with the card that the user chose. */
export const showFunctionBottomSheet = (prevController: BaseController) =>
  showPlatformModalBottomSheet(selector, { title: '添加新功能', props: { prevController } })
