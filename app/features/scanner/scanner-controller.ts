/*
 * Keeps the screen full while the scanner is open and hands the texts it is given to `takeCodes`,
 * whose `leave` closes the page with the calendar membership, if any.
 */
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { enterFullScreen, exitFullScreen } from '#app/kit/theme/theme.ts'
import { takeCodes, type Scanning } from './take-codes.ts'

export class ScannerController extends BaseController<Scanning | undefined, DbCalendarUserIndex> {
  override onInit() {
    return enterFullScreen()
  }

  override onClose() {
    void exitFullScreen()
  }

  take(texts: string[]) {
    return takeCodes(texts, this.argv ?? {}, (member) => this.popAndBack(member))
  }
}
