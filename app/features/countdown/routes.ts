/*
 * Maps the path of the countdown page to a function that imports its controller when called and
 * leaves the view to a later import.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/menstruation/countdown-days': async () => {
    const { CountdownDaysController } = await import('./days/countdown-days-controller.ts')
    return definePage({
      name: 'countdown-days',
      controller: CountdownDaysController,
      view: () => import('./days/CountdownDaysPage.vue'),
    })
  },
}
