/*
 * Writes a diary page as a record in the mother's own calendar. The first pages take the prepared
 * letters in order; once these run out, a page is put together from weather and everyday themes.
 */
import { dayStart } from '#app/base/time.ts'
import { DuskLeafDiaryOpenaiResult } from '#app/data/menstruation/dusk-leaf-diary.ts'
import { dayAgo } from './days.ts'
import { newRecord, type Teller } from './records.ts'
import { pages } from './tags.ts'
import { everyday } from './texts/everyday.ts'
import { letters, weather } from './texts/long.ts'

/** One page a day. */
export function tellDiary(teller: Teller, daysAgo: number, index: number) {
  const { mother } = teller.family
  const time = dayStart(dayAgo(daysAgo))
  const record = newRecord({ place: mother.home, author: mother, time, formName: 'calendar_journal' })
  // Characters 5 to 7 of the time are the month, which picks the season's weather.
  const text = letters[index] ?? ordinaryPage(teller, Number(time.slice(5, 7)))
  const diary = JSON.stringify([{ insert: `${text}\n` }])
  record.setContext(Object.assign(new DuskLeafDiaryOpenaiResult(), { diary }))
  record.addThemesForTag([pages.diary])
  record.setPageParentTag(pages.diary)
  return record
}

function ordinaryPage({ chance, family }: Teller, month: number) {
  const themes = chance.some(chance.between(2, 4), everyday.length).map((index) => everyday[index]!)
  const paragraphs = themes.map(({ begin, more }) => chance.pick(begin) + chance.pick(more))
  // December to February give 0, March to May 1, and so on, so the weather lists must begin with
  // winter.
  return [chance.pick(weather[Math.floor((month % 12) / 3)]!), ...paragraphs]
    .join('\n\n')
    .replaceAll('{伴侣}', family.father.shortName)
}
