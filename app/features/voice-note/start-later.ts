/*
 * Goes through the recordings that still have a draft, one after the other, at the start and again
 * at each login. Each is published under its own lock, and one that fails is logged without
 * holding up the next.
 */
import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { KeptRecording } from './kept-recording.ts'

/** What the app's end cut off becomes a record, as soon as its user is there. */
export function start() {
  eventBus.on(EventLogin, publishLeft)
  return publishLeft()
}

async function publishLeft() {
  for (const recording of KeptRecording.left())
    await recording
      .alone(() => publish(recording))
      .catch((error) => debugLog('A recording waits for the next start', { error, tag: 'voice-note' }))
}

async function publish(recording: KeptRecording) {
  // The list was made before the lock was granted; meanwhile another window may have saved or
  // removed this one.
  if (!recording.isLeft) return
  const { calendar, draft, note } = recording
  const info = await recording.toFileInfo()
  // Nothing was written before the end, so only the draft has to go.
  if (!info) return recording.remove()
  await info.save()
  const recordContext = VoiceRecordContext.of({ audioPath: info.getNetworkUri() })
  const { storageMode } = info
  await MenstruationServices.webSocketSendRecordContext(calendar, { date: note.createdAt, recordContext, storageMode, drafts: [draft] })
  showToast('上次没有完成的录音已经保存为记录')
}
