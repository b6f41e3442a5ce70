/*
 * Decides from a record's form and content whether its sound is all there is to show.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** A recording without words or photos. */
export function isOnlyHeard({ formName, voiceRecordContext }: DbMenstruation) {
  const { audioPath, say, images } = voiceRecordContext
  // The form voice_record_audio counts even with words or photos.
  return audioPath !== '' && (formName === 'voice_record_audio' || !(say || images.length))
}
