export { showBottomCardView } from './cards/show-cards.ts'
export { showStatisticsBottomSheet } from './curve/statistics-sheet.ts'
