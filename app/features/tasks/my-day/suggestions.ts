/*
 * Defines the suggestions page, whose view is loaded only when asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { SuggestionsController } from './suggestions-controller.ts'

export const suggestions = definePage({
  name: 'suggestions',
  controller: SuggestionsController,
  view: () => import('./SuggestionSheet.vue'),
})
