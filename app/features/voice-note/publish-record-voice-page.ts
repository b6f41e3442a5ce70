/*
 * Binds the recording controller to its route name; the view is imported when first asked for.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import { PublishRecordVoiceController } from './publish-record-voice-controller.ts'

export const publishRecordVoicePage = definePage({
  name: '/PublishRecordVoice',
  controller: PublishRecordVoiceController,
  view: () => import('./PublishRecordVoice.vue'),
})
