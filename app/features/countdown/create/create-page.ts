import { definePage } from '#app/kit/navigation/page.ts'
import { CountdownCreateController } from './countdown-create-controller.ts'

/** Makes a countdown, or edits the one that it gets. */
export const countdownCreatePage = definePage({
  name: 'countdown-create',
  controller: CountdownCreateController,
  view: () => import('./CountdownCreateView.vue'),
})
