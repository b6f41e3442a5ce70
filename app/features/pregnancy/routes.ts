/*
 * Maps each path under `/home/pregnant` to an async function that builds the page's definition
 * when it is called. Views are passed on as import functions, so calling an entry doesn't load its
 * view yet. A page with logic of its own has its controller module imported inside the entry,
 * which keeps that module out of this one's static imports.
 */
import { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

export const pages: NamedPages = {
  '/home/pregnant': async () =>
    definePage({ name: 'pregnant', controller: BaseController, view: () => import('./PregnantView.vue') }),
  '/home/pregnant/fetal-movement-counting': async () => {
    // `definePage` takes the controller class itself, not a function that loads it, so the import
    // has to be awaited first.
    const { FetalMovementCountingController } = await import('./movements/fetal-movement-counting-controller.ts')
    return definePage({
      name: 'fetal-movement-counting',
      controller: FetalMovementCountingController,
      view: () => import('./movements/FetalMovementCountingView.vue'),
    })
  },
  '/home/pregnant/fetal-movement-counting/instructions-fetal-movements': async () =>
    definePage({ name: 'instructions-fetal-movements', view: () => import('./movements/InstructionsFetalMovements.vue') }),
  '/home/pregnant/uterine-contraction-record': async () => {
    const { UterineContractionRecordController } = await import('./contractions/uterine-contraction-record-controller.ts')
    return definePage({
      name: 'uterine-contraction-record',
      controller: UterineContractionRecordController,
      view: () => import('./contractions/UterineContractionRecordView.vue'),
    })
  },
  '/home/pregnant/estimated-fetal-weight': async () =>
    definePage({ name: 'estimated-fetal-weight', view: () => import('./weight/EstimatedFetalWeightView.vue') }),
}
