import { definePage } from '#app/kit/navigation/page.ts'
import { AccountingAnalysisController } from './accounting-analysis-controller.ts'

/** Takes the topic whose account book is analysed. */
export const analysisPage = definePage({
  name: 'accounting-analysis',
  controller: AccountingAnalysisController,
  view: () => import('./AccountingAnalysisView.vue'),
})
