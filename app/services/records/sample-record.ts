/*
 * Builds a finished voice record in memory, without saving it: the user's words with a picture,
 * the assistant's answer and two themes, each set on the record in turn from fixed texts.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { now } from '#app/base/time.ts'
import { CalendarEventThemes } from '#app/data/menstruation/calendar-event-themes.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'

const picture = '/assets/images/onboard_one.svg'

/** Shows what a card looks like in a style; it is never stored. */
export function getSimpleMenstruation({ uuid: calendarUuid }: { uuid: number }) {
  // One reading of the clock serves all three times, so the record's date, creation and last
  // update agree exactly.
  const time = now()
  const record = DbMenstruation.of({
    uuid: generateUniqueId2(),
    calendarUuid,
    formName: 'voice_record',
    recordType: ['voice_record', 'voice_record_image'],
    date: time,
    createdAt: time,
    updatedAt: time,
    isSync: true,
  })
  const say = '你好，我是叶叶，一只爱记录生活的小精灵，最喜欢收集你每一天心情故事。'
  // The words go in under the record's own form key, while the answer and the themes below are
  // attached as attribute objects.
  record.setContext(VoiceRecordContext.of({ say, images: [picture] }), { key: record.formKey })
  const context = '让叶叶陪伴你一起，留住生活里的美好瞬间，把每个珍贵时刻都变成永恒的印记。'
  record.setAttrObj(GptAnalyzeResults.of({ context }))
  record.setAttrObj(new CalendarEventThemes(['生活', '日记']))
  return record
}
