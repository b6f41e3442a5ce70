import { beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { writeJson } from '#app/base/json.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbMenstruation, dbMenstruations } from './db-menstruation.ts'

beforeEach(async () => {
  setClock(new ManualClock('2024-03-05T08:09:10'))
  await openLocalStore()
})

const sent = {
  id: 9,
  uuid: 42,
  calendar_uuid: 7,
  form_name: 'voice_record',
  event_date: '2024-03-05 08:00:00',
  content: '{"voice_record":{"say":"牛奶","images":[]},"weight":3.0}',
  attribute: '{"GptAnalyzeResults":{"MoodIndex":"7/10"},"is_top_index":true}',
  keywords: '["a","b"]',
  location: { lat: 0, lng: 0 },
  reserved_number_fields3: '12.5',
}

test('a record from the server is found by its form, its words and its mood, and goes back as it came', async () => {
  const record = DbMenstruation.fromJson(sent)
  await record.save({ isSync: false })
  const found = dbMenstruations
    .where({ moodIndex: 7, calendarUuid: 7 })
    .where(({ words }) => words.has('voice_record'), ({ words }) => words.hasPart('牛奶'))
    .where(({ words }) => words.has('is_top_index:true'))
  expect(await found.first()).toBe(record)
  const json = { ...sent, keywords: ['a', 'b'], reserved_number_fields3: 12.5 }
  expect(JSON.parse(writeJson(record.toJson()))).toMatchObject(json)
  expect(record.location).toBeUndefined()
})
