import { toNimbraLocalFile } from '#app/data/file/file-reference.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { files } from '#app/platform/files.ts'
import { hearEarlier } from '../speech/hear-earlier.ts'
import { writeText } from './write-text.ts'

/** The assistant gets nothing but the words of a private record: they are found out first. Answers why that didn't succeed. */
export async function hearPrivate(record: DbMenstruation): Promise<string | undefined> {
  const path = toNimbraLocalFile(record.voiceRecordContext.audioPath)
  const recording = path?.endsWith('.wav') && (await files.read(path))
  if (!recording) return undefined
  try {
    const text = await hearEarlier(recording)
    // The user may have written them himself meanwhile.
    if (!record.say) writeText(record, text)
    await record.save({ isSync: false, only: ['dataString', 'indexWords', 'wordCount'] })
    return undefined
  } catch (error) {
    return (error as Error).message
  }
}
