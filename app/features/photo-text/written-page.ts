/*
 * Turns a record into the page that a writer edits, and writes his changes back into it. Each part
 * is compared with the state he began with, and what he didn't touch isn't written.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { arrangePhotos } from '#app/data/menstruation/record-photos.ts'
import { VoiceContextAttribute } from '#app/data/menstruation/voice-context-attribute.ts'
import { keepFindable, rewriteText } from '#app/services/records/write-text.ts'
import { isSame } from '#app/store/merge.ts'

/** What a writer has before him. */
export interface WrittenPage {
  say: string
  look: VoiceContextAttribute
  /** The addresses of its pictures and films, in their order. */
  images: readonly string[]
  audioPath: string
}

export function pageOf(record?: DbMenstruation): WrittenPage {
  const { say = '', images = [], audioPath = '' } = record?.voiceRecordContext ?? {}
  const look = record?.findAttr(VoiceContextAttribute)
  // An absent font name becomes '', the same value that clearing the format sets, so the two don't
  // count as a difference.
  return { say, images, audioPath, look: VoiceContextAttribute.of({ ...look, fontName: look?.fontName ?? '' }) }
}

/** Only what the writer has changed: the rest may have become newer since he began. */
export function writePage(record: DbMenstruation, before: WrittenPage, page: WrittenPage) {
  const context = record.voiceRecordContext
  if (page.audioPath !== before.audioPath) context.audioPath = page.audioPath
  if (page.say !== before.say) keepFindable(record, () => rewriteText(record, before.say.trim(), page.say.trim()))
  if (!isSame(page.images, before.images)) arrangePhotos(record, before.images, page.images)
  record.updateContext()
  // Follows the changes above, because the type is worked out from the context as it is now.
  record.recordType = context.getRecordType()
  writeLook(record, before.look, page.look)
}

function writeLook(record: DbMenstruation, before: VoiceContextAttribute, now: VoiceContextAttribute) {
  const changes = Object.entries(now).filter(([field, value]) => value !== before[field as keyof VoiceContextAttribute])
  if (!changes.length) return
  // Starts from the record's present look: if somebody else has set the size while the writer
  // chose a colour, both remain.
  const look = VoiceContextAttribute.of({ ...record.findAttr(VoiceContextAttribute), ...Object.fromEntries(changes) })
  if (look.isEmpty()) record.removeAttr(VoiceContextAttribute.typeName)
  else record.setAttrObj(look)
}
