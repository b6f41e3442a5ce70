/*
 * Tells the mother's fitness notes and the small things either parent mentions, as records in
 * plain words. Sample texts pass through fill(), which puts numbers into their gaps, and then
 * through tellInWords(), which builds the record. tellHealth() looks up its tag with tagNamed(),
 * so makeTags() must have run before.
 */
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import type { Chance } from './chance.ts'
import { at, yearLength } from './days.ts'
import type { Person } from './family.ts'
import { newRecord, parentOf, type Teller } from './records.ts'
import { tagNamed } from './tags.ts'
import { evenings, inPassing, mornings } from './texts/figures.ts'
import { reports } from './texts/reports.ts'

/** How the mother keeps fit: something on most days, in a topic of its own. */
export function tellHealth({ chance, family: { mother } }: Teller, count: number) {
  const tell = (daysAgo: number, hour: number, text: string) => {
    // The minute comes from the day: 120 days ago at hour 7 gives 420 + 20, which is 7:20. It
    // stays below 50 and so within the hour.
    const record = tellInWords(mother, at(daysAgo, hour * 60 + (daysAgo % 50)), text)
    record.addThemesForTag([tagNamed('健身打卡')])
    return record
  }
  // Today and the two days before are always there. The Set drops a day drawn again, which would
  // give two records at the same minute.
  const days = [...new Set([0, 1, 2, ...chance.some(count, yearLength)])]
  return [
    ...days.flatMap((daysAgo) => [
      tell(daysAgo, 7, fill(chance, chance.pick(mornings), daysAgo)),
      tell(daysAgo, 20, fill(chance, chance.pick(evenings), daysAgo)),
    ]),
    ...reports.map(({ say, ...report }, index) => {
      // Reports lie 150 days apart, from today backwards, and at 8:00 sharp, as 150 * index % 50
      // is 0.
      const record = tell(150 * index, 8, say)
      const card = { shared_value: [{ key: '文档', card_type: 'image_scan', ...report }] }
      record.setAttr('sharedQuantity', [{ text: '', card, shared_value_map: {} }])
      return record
    }),
  ]
}

/** What one of the parents has done, drunk or paid. */
export function tellInPassing(teller: Teller, daysAgo: number) {
  const { chance } = teller
  const time = at(daysAgo, chance.between(8 * 60, 22 * 60))
  return tellInWords(parentOf(teller), time, fill(chance, chance.pick(inPassing), daysAgo))
}

function tellInWords(author: Person, time: string, say: string) {
  const record = newRecord({ place: author.home, author, time, formName: 'voice_record' })
  const context = VoiceRecordContext.of({ say })
  record.setContext(context, { key: record.formName })
  record.recordType = context.getRecordType()
  record.initWordCount()
  return record
}

function fill(chance: Chance, text: string, daysAgo: number) {
  // Falls towards today: 62.5 a full year ago and 58.5 now, each plus the draw.
  const weight = 58.5 + (4 * daysAgo) / yearLength + chance.next()
  return text
    .replace('{体重}', weight.toFixed(1))
    .replaceAll(/\{(\d+)-(\d+)\}/g, (_, from, to) => String(chance.between(Number(from), Number(to))))
}
