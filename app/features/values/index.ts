export { showBottomCardView } from './cards/show-cards.ts'
export { showStatisticsBottomSheet } from './growth/statistics-sheet.ts'
