import { toMMSS } from '#app/base/durations.ts'
import { getEnvironment, staticFile } from '#app/base/environment.ts'
import { toInteger } from '#app/base/json.ts'
import { getLoginUserId } from '#app/base/login.ts'
import { files, folders } from '#app/platform/files.ts'

/** A file as its address names it: "…/upload/photo/MjAyNC0wNQ==/88-57.jpg?original_size=1920x1080". */
export interface NamedFile {
  /** Kind and month, "photo/MjAyNC0wNQ==/". */
  folder: string
  userId: number
  uniqueNumber: number
  fileExt: string
  /** With its "?". */
  query: string
}

const ownForm = /^https?:\/\/[^/]+\/upload\/((?:[\w=-]+\/)*)(\d{1,15})-(\d{1,15})\.([a-z0-9]+)(\?.*)?$/i
const videoForm = /\.(mov|mp4|avi|mkv|wmv|webm)\b|&video=/i

/** Entries name their files by address, some of them as it stands in a query. */
const plain = (reference: string) =>
  reference.includes('://') ? reference : decode(reference.replaceAll('+', ' '))

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * Nothing for addresses elsewhere. The host isn't compared: it is the one by which the phone reached the server on
 * that day, and a server may move.
 */
export function readReference(reference: string): NamedFile | undefined {
  const [, folder = '', userId, uniqueNumber, fileExt = '', query = ''] = ownForm.exec(plain(reference)) ?? []
  return userId ? { folder, userId: Number(userId), uniqueNumber: Number(uniqueNumber), fileExt, query } : undefined
}

/** The server's own pictures, such as faces to choose from. */
const staticForm = /^https?:\/\/[^/]+\/mstatic\/(.+)$/

/** Where the file is to be had today. */
export function toNetworkAddress(reference: string) {
  const file = readReference(reference)
  if (!file) return plain(reference).replace(staticForm, (_, path) => staticFile(path))
  const { folder, userId, uniqueNumber, fileExt, query } = file
  return `${getEnvironment().download_domain}/${folder}${userId}-${uniqueNumber}.${fileExt}${query}`
}

/** Where the server has the picture in a square of so many pixels. */
export function toSmallAddress(reference: string, pixels: number) {
  const address = toNetworkAddress(reference)
  return `${address}${address.includes('?') ? '&' : '?'}size=${pixels}x${pixels}`
}

interface FileName {
  userId: number
  uniqueNumber?: number
  fileExt?: string
}

/** Fails for a strange extension, so that no name from outside leads out of the folder. */
export function localPathOf({ userId, uniqueNumber, fileExt = '' }: FileName) {
  if (!isFileExt(fileExt)) throw new Error(`"${fileExt}" names no kind of file`)
  return `${folders.photo}/${userId}-${uniqueNumber}.${fileExt.toLowerCase()}`
}

export const isFileExt = (fileExt = '') => /^[a-z0-9]+$/i.test(fileExt)

/** The path of the user's own file if this phone has it. */
export function toNimbraLocalFile(reference: string) {
  const file = readReference(reference)
  if (!file || file.userId !== getLoginUserId()) return undefined
  const path = localPathOf(file)
  return files.has(path) ? path : undefined
}

export const isNimbraFile = (reference: string) => toNimbraLocalFile(reference) !== undefined

export const getNimbraUniqueNumber = (reference: string) => readReference(reference)?.uniqueNumber

export const isVideo = (reference: string) => videoForm.test(plain(reference))

export const isLivePhoto = (reference: string) => plain(reference).includes('live_photo_video=')

export const paramOf = (reference: string, name: string) =>
  new URLSearchParams(plain(reference).split('?')[1]).get(name) ?? undefined

/** The number of the companion that the address names; 0 when it is none. */
export function companionNumber(reference: string, name: 'video' | 'live_photo_video') {
  const value = paramOf(reference, name)
  return value === undefined ? undefined : (toInteger(value) ?? 0)
}

/** In milliseconds; 0 when the address doesn't say it. */
export const getNimbraUriAudioDuration = (reference: string) => toInteger(paramOf(reference, 'duration')) ?? 0

/** "02:05" */
export const getNimbraUriAudioFormatDuration = (reference: string) => toMMSS(getNimbraUriAudioDuration(reference))

export function getOriginalSize(reference: string) {
  const [, width, height] = /^(\d+)x(\d+)$/.exec(paramOf(reference, 'original_size') ?? '') ?? []
  return width ? { width: Number(width), height: Number(height) } : undefined
}

export const getLivePhotoVideoUrl = (reference: string) =>
  companionUrl(reference, 'live_photo_video', 'livePhoto', 'mov')

export const getVideoThumbnailUrl = (reference: string) => companionUrl(reference, 'video', 'videoThumbnail', 'png')

/** No record is asked: user and number are enough for the server and for the local name. */
function companionUrl(reference: string, param: 'video' | 'live_photo_video', sourceType: string, fileExt: string) {
  const file = readReference(reference)
  const number = companionNumber(reference, param)
  if (!file || !number) return undefined
  const month = file.folder.split('/').at(-2)
  return `${getEnvironment().download_domain}/${sourceType}/${month}/${file.userId}-${number}.${fileExt}`
}
