/*
 * Checks how a record and its follow-up notes are gathered, sorted and counted by day, and which
 * months a calendar of them covers. The tests write records into a local store, open one of them
 * and wait until the live reading shows the expected texts. They share one `notes`, which `open`
 * replaces and the hook after each test disposes of.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { FollowUpNotes } from './follow-up-notes.ts'
import { monthsSince } from './months.ts'

let notes: FollowUpNotes | undefined

beforeEach(async () => {
  // The expected months below depend on this date.
  setClock(new ManualClock('2024-03-10T20:00'))
  await openLocalStore()
})
afterEach(() => notes?.dispose())

/**
 * Calendar 7 is the one that `open` reads, so a note written with 8 must stay out of the family.
 */
async function write(say: string, day: string, values: { parent?: DbMenstruation; calendarUuid?: number } = {}) {
  const { parent, calendarUuid = 7 } = values
  const record = DbMenstruation.of({ formName: 'voice_record', calendarUuid, date: `${day} 08:00:00.000000` })
  record.setContext(VoiceRecordContext.of({ say }), { key: record.formKey })
  if (parent) record.setParentUuid(parent.uuid)
  await record.save()
  return record
}

function open(record: DbMenstruation) {
  notes = new FollowUpNotes(record, 7)
  notes.load()
  return notes
}

const texts = () => notes!.comments.map(({ say }) => say)
/**
 * Readings arrive later, so this retries. Checking `isLoaded` too tells an empty family from one
 * that hasn't been read yet.
 */
const shows = (...expected: string[]) => vi.waitFor(() => expect([notes!.isLoaded, ...texts()]).toEqual([true, ...expected]))

test('a record and each of its notes show the whole family, the latest first, whatever happens to it', async () => {
  const root = await write('种下番茄', '2024-03-01')
  open(root)
  await shows()
  const sprout = await write('发芽了', '2024-03-05', { parent: root })
  await write('别家的', '2024-03-05', { parent: root, calendarUuid: 8 })
  await write('不相干的', '2024-03-05')
  await shows('发芽了', '种下番茄')

  // The hook only disposes of the last one opened, so the earlier one has to end here.
  notes!.dispose()
  open(sprout)
  const flower = await write('开花了', '2024-03-09', { parent: root })
  await shows('开花了', '发芽了', '种下番茄')
  expect(notes!.rootEvent).toBe(root)

  // An earlier date moves the note behind the sprout and takes 9 March off the heat map.
  flower.date = '2024-03-02 08:00:00.000000'
  await flower.save()
  await shows('发芽了', '开花了', '种下番茄')
  expect([...notes!.commentHeatMap.keys()].sort()).toEqual(['2024-03-01', '2024-03-02', '2024-03-05'])

  notes!.dispose()
  open(root)
  for (const note of [sprout, flower]) await note.delete()
  // The record alone doesn't count as a family, so nothing is listed.
  await shows()
})

test('when the record is deleted, its notes can still be continued', async () => {
  const root = await write('种下番茄', '2024-03-01')
  const sprout = await write('发芽了', '2024-03-05', { parent: root })
  await root.delete()
  open(sprout)
  // This note names the sprout as its parent, so only the search for notes of the opened record
  // finds it.
  await write('开花了', '2024-03-09', { parent: sprout })
  await shows('开花了', '发芽了')
})

test('in either order a new note takes its place at once, and the oldest date is known', async () => {
  const root = await write('种下番茄', '2024-03-01')
  await write('发芽了', '2024-03-05', { parent: root })
  open(root)
  await shows('发芽了', '种下番茄')
  notes!.toggleSortOrder()
  const flower = await write('开花了', '2024-03-09', { parent: root })
  notes!.add(flower)
  expect(texts()).toEqual(['种下番茄', '发芽了', '开花了'])
  expect(notes!.getFirstEventDate()).toBe(root.date)
  notes!.toggleSortOrder()
  expect(texts()).toEqual(['开花了', '发芽了', '种下番茄'])
  expect(notes!.getFirstEventDate()).toBe(root.date)
})

test.each([
  [3, 1, 'Medium'],
  [4, 1, 'Medium'],
  [5, 1, 'Low'],
  [4, 2, 'High'],
  [4, 3, 'VeryHigh'],
])('beside a day with %i notes one with %i is %s', async (most, few, expected) => {
  const root = await write('种下番茄', '2024-03-01')
  // The record itself counts on 1 March, hence one less. With 5 and 1 the share is 0.2, which is
  // Low; 1 of 4 is already Medium.
  const days = [...Array(most - 1).fill('2024-03-01'), ...Array(few).fill('2024-03-05')]
  for (const day of days) await write('浇水', day, { parent: root })
  open(root)
  await vi.waitFor(() => expect(Object.fromEntries(notes!.commentHeatMap)).toEqual({ '2024-03-01': 'VeryHigh', '2024-03-05': expected }))
})

test.each([
  ['2024-03-02', '2024-03-01', '2024-08-01', 6],
  ['2023-07-31', '2023-07-01', '2024-03-01', 9],
  ['2024-05-01', '2024-01-01', '2024-06-01', 6],
])('the calendar of notes since %s', (date, first, last, length) => {
  // July 2023 to March 2024 makes 9 months. March alone would be 1 and is filled up to 6; May is
  // still to come, so January begins.
  const months = monthsSince(`${date} 08:00:00.000000`)
  expect([months[0], months.at(-1), months.length]).toEqual([first, last, length])
})
