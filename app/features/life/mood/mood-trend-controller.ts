/*
 * Shows the mood of the week that today lies in. A followed day sets the Monday, a new Monday
 * loads anew, and a live query turns the found records into the mood through moodOfWeek.
 */
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { mondayOf, today, type Day } from '#app/base/time.ts'
import { rangeOf, week } from '#app/kit/charts/periods.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { moodOfWeek } from './week-mood.ts'

/** How the current week feels. */
export class MoodTrendController extends BaseController {
  mood?: ReturnType<typeof moodOfWeek>
  found?: FollowedRows
  private monday: Day = mondayOf(today())

  override onInit() {
    this.own(followDay((day) => (this.monday = mondayOf(day))))
    this.addEver(() => this.monday, () => this.load())
    this.load()
  }

  private load() {
    const { monday } = this
    const { start, end } = rangeOf(week, monday)
    const records = dbMenstruations.where({ calendarUuid: this.currentCalendar.uuid, isDelete: false }, ({ date }) => date.between(start, end))
    const find = () => records.pick('date', 'moodIndex', 'attribute')
    // The rows of the week before are let go first, so that their query doesn't write the mood
    // beside the new one. The local monday ties each query to its own week.
    this.drop(this.found)
    this.found = this.own(new FollowedRows(() => liveQuery([dbMenstruations], find, (found) => (this.mood = moodOfWeek(found, monday)))))
  }
}
