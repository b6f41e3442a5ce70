/*
 * Builds the family's diary records: everyday notes, the baby's stages and its firsts. Each teller
 * chooses place, author, theme and text and hands them to tellMoment(), which adds time, photos,
 * voice and location and has answer() write the analysis. The draws come from the teller's one
 * Chance, so an added or dropped draw shifts those that follow. Photos and voice notes are only
 * queued here, while the records already carry their addresses.
 */
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import type { Chance } from './chance.ts'
import { at } from './days.ts'
import type { Person, Place } from './family.ts'
import { newRecord, parentOf, partnerOf, type Teller } from './records.ts'
import { anyAge, firsts, stages } from './texts/baby.ts'
import { everyday } from './texts/everyday.ts'
import { letters, short } from './texts/long.ts'
import type { Theme } from './texts/theme.ts'

/**
 * Not the time type that other files import under this name: it holds the choices tellMoment()
 * works from. A scene asks for exactly one photo of it and rules out a voice note.
 */
interface WallTime {
  place: Place
  author: Person
  daysAgo: number
  theme: Theme
  text: string
  scene?: Theme['scenes'][number]
}

const hashTags = ['周末', '碎碎念', '小确幸', '下班以后', '一日三餐', '值得纪念']

export function tellEveryday(teller: Teller, daysAgo: number, author = parentOf(teller)) {
  const theme = teller.chance.pick(everyday)
  const place = teller.chance.is(0.2) ? teller.family.couple : author.home
  // All three texts are drawn before the weights choose one of them, 93 to 6 to 1 in 100.
  const text = teller.chance.weigh([
    [93, sentences(teller.chance, theme)],
    [6, teller.chance.pick(short)],
    [1, teller.chance.pick(letters)],
  ])
  return tellMoment(teller, { place, author, daysAgo, theme, text })
}

export function tellBaby(teller: Teller, daysAgo: number) {
  const { chance, family } = teller
  // Age in months at that time: with babyDays 456, 152 days ago gives 304 / 30.4 = 10. A stage
  // includes its start but not its end, and the stages must cover each age asked for, as three in
  // four texts begin with a fitting one.
  const age = (family.babyDays - daysAgo) / 30.4
  const fitting = stages.filter(({ from, to }) => age >= from && age < to).flatMap(({ texts }) => texts)
  const begin = chance.is(0.75) ? fitting : anyAge.begin
  const text = sentences(chance, { ...anyAge, begin })
  return tellMoment(teller, { place: family.baby, author: parentOf(teller), daysAgo, theme: anyAge, text })
}

/** What happens only once stays on top of the list, and somebody always adds a word. */
export function tellFirsts(teller: Teller): DbMenstruation[] {
  const { family, chance } = teller
  return firsts.flatMap(([day, text, scene]) => {
    const daysAgo = family.babyDays - day
    const place = family.baby
    const first = tellMoment(teller, { place, author: family.mother, daysAgo, theme: anyAge, text, scene })
    const note = tellMoment(teller, {
      place,
      author: family.father,
      daysAgo,
      theme: anyAge,
      text: chance.pick(anyAge.more),
    })
    // Only firsts from day 365 on go to the top; day 364 does not.
    first.setTop(day >= 365)
    // Counts the one note that is tied to this record by its parent uuid; a second note would need
    // a higher count.
    first.setCommentCount(1)
    note.setParentUuid(first.uuid)
    return [first, note]
  })
}

function sentences(chance: Chance, { begin, more, end }: Theme) {
  const extra = chance
    .some(
      chance.weigh([
        [35, 0],
        [40, 1],
        [25, 2],
      ]),
      more.length,
    )
    .map((index) => more[index])
  // Joined with nothing in between, so each sentence has to bring its own punctuation.
  return [chance.pick(begin), ...extra, ...(chance.is(0.4) ? [chance.pick(end)] : [])].join('')
}

function tellMoment(teller: Teller, { place, author, daysAgo, theme, text, scene }: WallTime) {
  const { chance, files, themes } = teller
  const time = at(daysAgo, chance.between(7 * 60, 23 * 60), chance.between(0, 59))
  const record = newRecord({ place, author, time, formName: 'voice_record' })
  const count = scene
    ? 1
    : chance.weigh([
        [78, 0],
        [14, 1],
        [5, 2],
        [3, 4],
      ])
  const images = Array.from({ length: count }, () =>
    files.photo(author, place, time, scene ?? chance.pick(theme.scenes)),
  )
  const audioPath = !scene && chance.is(0.04) ? files.voiceNote(author, place, time) : ''
  const tag = chance.is(0.15) ? ` #${chance.pick(hashTags)}` : ''
  const say = text.replaceAll('{伴侣}', partnerOf(teller, author)) + tag
  const context = VoiceRecordContext.of({ say, images, audioPath, textIsNeedAiAnalysis: chance.is(0.9) })
  // The context has to be set before answer() runs, which reads it back from the record together
  // with the keywords.
  record.setContext(context, { key: record.formName })
  record.recordType = context.getRecordType()
  record.addKeywords(context.getTags())
  record.indexWords = context.getTags()
  record.initWordCount()
  if (chance.is(0.6)) record.addThemesForTag([themes.get(theme.name)!])
  if (chance.is(0.08)) Object.assign(record, chance.pick(locations))
  record.setAttrObj(answer(teller, theme, record))
  return record
}

const locations = [
  { location: '31.2186,121.4405', locationName: '徐家汇公园' },
  { location: '31.2397,121.4998', locationName: '滨江步道' },
  { location: '31.3090,121.4960', locationName: '共青森林公园' },
  { location: '30.8290,121.5310', locationName: '碧海金沙' },
]

const lastWords = [
  '想到什么，随时再写给我。',
  '我替你好好收着这一页。',
  '明天也要记得喝水、晒太阳。',
  '晚安，做个好梦。',
]

function answer({ chance }: Teller, { mood: [mood, index], replies, name }: Theme, record: DbMenstruation) {
  const isWanted = record.voiceRecordContext.textIsNeedAiAnalysis
  // The mood index is capped at the top: 10 plus a draw of 1 is written as 10/10, and 7 minus 1 as
  // 6/10. When no analysis is wanted, only the text stays empty; mood and keywords are still
  // given.
  return GptAnalyzeResults.of({
    context: isWanted ? `${chance.pick(replies)}\n\n${chance.pick(lastWords)}` : '',
    moodIndex: `${Math.min(index + chance.between(-1, 1), 10)}/10`,
    mood: [mood],
    keywords: [name, ...record.keywords],
    classification: [name],
  })
}
