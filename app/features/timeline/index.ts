export { BigEventController } from './home/big-event-controller.ts'
export { bigEventPage } from './home/big-event-page.ts'
