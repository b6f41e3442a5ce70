/*
 * Counts the taps on a card's two lines separately. Each getter hands its count to the birthday
 * texts, which take the remainder, so the counts just go on growing.
 */
import { bottomLine, topLine } from './birthday-texts.ts'
import { CountDownStyleBaseController } from './count-down-style-base-controller.ts'

/** Its two lines say something else after each tap. */
export class BirthdayCardController extends CountDownStyleBaseController {
  private topTaps = 0
  private bottomTaps = 0

  get topLine() {
    return topLine(this.event, this.topTaps)
  }

  get bottomLine() {
    return bottomLine(this.event, this.bottomTaps)
  }

  onNextBirthdayString() {
    this.topTaps++
  }

  onBottomString() {
    this.bottomTaps++
  }
}
