import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { push } from '#app/kit/navigation/stack.ts'
import type { PublishRecordVoiceResult, RecordedFile } from './publish-record-voice-controller.ts'

export { default as LevelWave } from './LevelWave.vue'
export { PublishRecordVoiceController } from './publish-record-voice-controller.ts'
export type { PublishRecordVoiceResult }

/** Has the user record a voice note of any length. Its file is stored; the record that shows it is the opener's. */
export const showPublishRecordVoice = (
  opener: BaseController,
  argv: RecordedFile = {},
): Promise<PublishRecordVoiceResult | undefined> =>
  openWith(() => import('./publish-record-voice-page.ts'), ({ publishRecordVoicePage }) =>
    push(publishRecordVoicePage, { prevController: opener, argv }),
  )
