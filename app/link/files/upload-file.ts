import { runOnMain } from '#app/base/thread.ts'
import { debugLog } from '#app/base/log.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { findCompanion } from '#app/data/file/companions.ts'
import { DbFileInfo, dbFileInfos } from '#app/data/file/db-file-info.ts'
import { readLocalFile } from '#app/data/file/local-copy.ts'
import { staysHere } from '#app/data/record/storage-mode.ts'
import { limits } from '#protocol/names.ts'
import { UploadProvider } from '../http/upload-provider.ts'
import { UserSession } from '../session/user-session.ts'
import { nextTry } from '../sync/next-try.ts'
import { stored } from '../sync/read-rows.ts'
import { EventUploadFileError } from './event-upload-file-error.ts'
import { RefusedUpload } from './refused-upload.ts'
import { settleUpload } from './settle-upload.ts'
import { uploadSlices, type HearProgress } from './upload-slices.ts'

/**
 * True once the file and its companion are on the server, or when they are to stay here: no file leaves the phone on
 * another way. Nothing is sent twice, however many ask for it.
 */
export async function uploadFile(info: DbFileInfo, hear?: HearProgress): Promise<boolean> {
  const companion = await findCompanion(info)
  const isCompanionSent = !companion || (await uploadOne(companion))
  return (await uploadOne(info, hear)) && isCompanionSent
}

const uploadOne = ({ localId, uuid }: DbFileInfo, hear?: HearProgress): Promise<boolean> =>
  navigator.locks.request(`upload-${uuid}`, async () => {
    const info = await dbFileInfos.get(localId)
    return info !== undefined && (info.isSync || staysHere(info.storageMode) || trySending(info, hear))
  })

async function trySending(info: DbFileInfo, hear?: HearProgress) {
  const isResumed = info.sentBytes > 0
  try {
    await send(info, hear)
    return true
  } catch (error) {
    // Whoever has taken it out meanwhile doesn't miss it.
    if (info.isDelete) return false
    debugLog(`The file ${info.fileName} isn't on the server yet`, { error, tag: 'files' })
    await settleFailure(info, error, isResumed)
    return false
  }
}

/** After a refusal a resumed upload begins anew: the server may have dropped the earlier slices. */
async function settleFailure(info: DbFileInfo, error: unknown, isResumed: boolean) {
  if (!(error instanceof RefusedUpload)) return postpone(info)
  info.sentBytes = 0
  return isResumed ? postpone(info) : refuse(info, error.message)
}

async function send(info: DbFileInfo, hear?: HearProgress) {
  const file = await readLocalFile(info)
  if (!file) throw new RefusedUpload('本地文件不存在')
  const sentAt = info.updatedAt
  Object.assign(info, await placeOf(info), { fileSize: file.size })
  const isSliced = file.size > limits.slice
  if (isSliced) await uploadSlices(info, file, hear)
  const hearPercent = (percent: number) => isSliced || hear?.(percent / 100)
  const reply = await UploadProvider.instance.uploadFileInfo(info, isSliced ? undefined : file, hearPercent)
  if (reply.isError) throw new RefusedUpload(reply.message)
  const version = await stored(await reply.shouldBind(DbFileInfo))
  await settleUpload({ localId: info.localId, sentAt, version })
  hear?.(1)
}

/** A calendar that was made offline gets its number first; after the server was set back it may have another one. */
async function placeOf({ calendarId, calendarUuid, deviceId }: DbFileInfo) {
  const calendar = calendarUuid ? await dbAppsCalendars.where({ uuid: calendarUuid }).first() : undefined
  if (calendar && !calendar.remoteId) throw new Error('The calendar is not on the server yet')
  return { calendarId: calendar?.remoteId ?? calendarId, deviceId: deviceId || UserSession.instance.deviceId }
}

/** The upload queue tries again. */
async function postpone(info: DbFileInfo) {
  Object.assign(info, { isPermanentSync: false, syncAt: nextTry(info, 30_000, 3_600_000) })
  await info.save({ isSync: false })
}

async function refuse(info: DbFileInfo, error: string) {
  const isKnown = info.error === error
  Object.assign(info, { isUploadError: true, syncAt: nextTry(info, 300_000, 86_400_000) })
  info.setError(error)
  await info.save({ isSync: false })
  if (!isKnown) runOnMain(new EventUploadFileError(error))
}
