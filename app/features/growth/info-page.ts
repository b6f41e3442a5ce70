/*
 * Defines a page without a controller, whose view loads on demand.
 */
import { definePage } from '#app/kit/navigation/page.ts'

export const growthInfoPage = definePage({ name: 'baby-growth-info', view: () => import('./BabyGrowthInfoView.vue') })
