import type { BaseController } from '#app/kit/controller.ts'
import { push } from '#app/kit/navigation/stack.ts'
import type { PublishRecordVoiceResult, RecordedFile } from './publish-record-voice-controller.ts'

export { default as LevelWave } from './LevelWave.vue'
export { PublishRecordVoiceController } from './publish-record-voice-controller.ts'
export type { PublishRecordVoiceResult }

/** Has the user record a voice note of any length. Its file is stored; the record that shows it is the opener's. */
export async function showPublishRecordVoice(
  opener: BaseController,
  argv: RecordedFile = {},
): Promise<PublishRecordVoiceResult | undefined> {
  const { publishRecordVoicePage } = await import('./publish-record-voice-page.ts')
  return push(publishRecordVoicePage, { prevController: opener, argv })
}
