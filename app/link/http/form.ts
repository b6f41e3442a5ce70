import { fields } from '#protocol/names.ts'
import { UserSession } from '../session/user-session.ts'

/** Every form says which phone and which session it comes from. */
export function formOf(content: Record<string, string | File>) {
  const { uuid, sessionId, jpushId } = UserSession.instance
  const form = new FormData()
  form.set(fields.deviceId, uuid)
  form.set(fields.pushId, jpushId)
  if (sessionId) form.set(fields.sessionId, sessionId)
  for (const [name, value] of Object.entries(content)) form.set(name, value)
  return form
}
