import { toEnum } from '#app/base/enums.ts'
import { generateUniqueId2 } from '#app/base/ids.ts'
import { toBoolean, toInteger, toList, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { toPoint, toPointMap } from '#app/base/points.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { isForUser } from '#app/data/record/kept-private.ts'
import { syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { DbFileInfoAttribute, DbFileInfoFileType, DbFileInfoSourceType } from './file-kinds.ts'
import { companionNumber, getOriginalSize, isLivePhoto, isVideo, localPathOf } from './file-reference.ts'
import { MarkedFile } from './marked-file.ts'
import { networkAddressOf } from './network-address.ts'
import './photo-tags.ts'

const { networkImage, importAlbum } = DbFileInfoSourceType

/** A photo, film, recording or attachment. Entries show it by its address alone and don't own it. */
export class DbFileInfo extends MarkedFile {
  static readonly typeName = 'DbFileInfo'
  attr = '{}'
  /** When the photo was taken. */
  createDateTime?: WallTime
  deviceId = 0
  /** Without a dot, as its maker wrote it. */
  fileExt?: string
  fileName?: string
  /** In bytes. */
  fileSize?: number
  fileType: DbFileInfoFileType = DbFileInfoFileType.other
  /** What the assistant saw in the file. */
  gptResult?: string
  isAlbum = false
  /** The assistant is to look at the file once it is on the server. */
  isNeedAnalyze = false
  isUploadError = false
  keywords: string[] = []
  latitude?: number
  longitude?: number
  /** "latitude,longitude" */
  location?: string
  locationName?: string
  /** How long a film or recording plays. */
  millisecondsAudio?: number
  networkUri?: string
  /** The file's entry in the phone's photo library. */
  photoId?: string
  sourceId = 0
  sourceType: DbFileInfoSourceType = DbFileInfoSourceType.none
  /** With the user's number it names the file, here and on the server. */
  uniqueNumber?: number
  userId = 0
  /** The file's calendar, for the time until that has a number from the server. */
  calendarUuid = 0
  /** How much of a large file the server has; it goes on from there. */
  sentBytes = 0

  /** How much has been uploaded, 0 to 1, while a page shows it. */
  progress?: number
  /** Shot with the app's own camera, and so without an entry in the photo library. */
  isFromCamera = false

  /** A new file; without a source type an empty record, to be filled with a stored one. */
  constructor(sourceType?: DbFileInfoSourceType, values: Partial<DbFileInfo> = {}) {
    super()
    if (!sourceType) return
    const begun = { sourceType, createdAt: now(), uniqueNumber: generateUniqueId2(), userId: getUserId() }
    Object.assign(this, begun, values)
    if (sourceType === networkImage && this.networkUri) this.readAddress(this.networkUri)
  }

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.attr = required(json, 'attr', toText)
    this.createDateTime = parseTime(json.create_date_time)
    this.deviceId = required(json, 'device_id', toInteger)
    this.fileExt = toText(json.file_ext)
    this.fileName = toText(json.file_name)
    this.fileSize = toInteger(json.file_size)
    this.fileType = toEnum(json.file_type, DbFileInfoFileType) ?? DbFileInfoFileType.other
    this.gptResult = toText(json.gpt_result)
    this.isAlbum = toBoolean(json.is_album) ?? false
    this.isNeedAnalyze = toBoolean(json.is_need_analyze) ?? false
    this.keywords = toList(json.keywords, String)
    this.location = toPoint(json.location)
    this.locationName = toText(json.location_name)
    this.millisecondsAudio = toInteger(json.milliseconds_audio)
    this.networkUri = toText(json.network_uri ?? json.url)
    this.photoId = toText(json.photo_id)
    this.sourceId = toInteger(json.source_id) ?? 0
    this.sourceType = toEnum(json.source_type, DbFileInfoSourceType) ?? DbFileInfoSourceType.other
    this.uniqueNumber = toInteger(json.unique_number)
    this.userId = toInteger(json.user_id) ?? 0
  }

  override toJson(): JsonMap {
    const address = this.getNetworkUri()
    return {
      ...super.toJson(),
      file_name: this.fileName ?? null,
      file_ext: this.fileExt ?? null,
      is_need_analyze: this.isNeedAnalyze,
      gpt_result: this.gptResult ?? null,
      photo_id: this.photoId ?? null,
      device_id: this.deviceId,
      file_size: this.fileSize ?? null,
      network_uri: address,
      created_at: this.createdAt ?? now(),
      milliseconds_audio: this.millisecondsAudio ?? null,
      unique_number: this.uniqueNumber ?? null,
      file_type: this.fileType,
      is_album: this.isAlbum,
      location: toPointMap(this.location),
      location_name: this.locationName ?? null,
      create_date_time: this.createDateTime ?? null,
      keywords: this.keywords,
      source_id: this.sourceId,
      source_type: this.sourceType,
      attr: this.attr,
      is_upload_error: this.isUploadError,
      url: address,
      user_id: this.userId,
    }
  }

  override async onSaveBefore() {
    await super.onSaveBefore()
    this.getUniqueNumber()
    this.userId ||= getUserId()
  }

  get attributeMixin() {
    return this.attr
  }
  set attributeMixin(text) {
    this.attr = text
  }

  get words() {
    return [
      ...(this.isScreenshot() ? [DbFileInfoAttribute.isScreenshot] : []),
      ...(this.isLivePhoto() ? [DbFileInfoAttribute.isLivePhoto] : []),
      ...(this.isAssetEntityDeleted() ? [DbFileInfoAttribute.isAssetEntityDeleted] : []),
    ]
  }

  getUniqueNumber() {
    return (this.uniqueNumber ??= generateUniqueId2())
  }

  /** Fails for a file without a proper extension. */
  getLocalPath() {
    return localPathOf(this)
  }

  /** What entries keep of the file. It is made at first use and then stays, unless `forceGenerate` renews it. */
  getNetworkUri({ forceGenerate = false } = {}) {
    if (!this.networkUri || forceGenerate) this.networkUri = networkAddressOf(this)
    return this.networkUri
  }

  isVideo() {
    return this.sourceType === networkImage ? isVideo(this.networkUri ?? '') : this.fileType === DbFileInfoFileType.video
  }

  isLivePhoto() {
    return this.sourceType === networkImage
      ? isLivePhoto(this.networkUri ?? '')
      : this.has(DbFileInfoAttribute.isLivePhoto)
  }

  isPlayVideo() {
    return this.isVideo() || this.isLivePhoto()
  }

  /** In pixels, as far as it is known. */
  getOriginalSize() {
    const { width = 0, height = 0 } = this.getEntity() ?? {}
    if (this.sourceType === importAlbum) return width && height ? { width, height } : undefined
    return getOriginalSize(this.networkUri ?? '')
  }

  /** Such a record carries the number of its companion: through that the phone's own photo can be found. */
  private readAddress(address: string) {
    const isFilm = isVideo(address)
    const isLive = !isFilm && isLivePhoto(address)
    this.fileType = isFilm ? DbFileInfoFileType.video : DbFileInfoFileType.image
    if (isLive) this.setLivePhoto()
    const number = companionNumber(address, isFilm ? 'video' : 'live_photo_video')
    if (isFilm || isLive) this.uniqueNumber = number ?? this.uniqueNumber
  }
}

export const dbFileInfos = defineCollection({
  type: DbFileInfo as RowType<DbFileInfo>,
  columns: {
    ...syncedColumns,
    attr: 'json',
    createDateTime: 'time',
    deviceId: 'int',
    fileExt: 'text',
    fileName: 'text',
    fileSize: 'int',
    fileType: 'text',
    gptResult: 'text',
    isAlbum: 'bool',
    isNeedAnalyze: 'bool',
    isUploadError: 'bool',
    keywords: 'list',
    latitude: 'real',
    longitude: 'real',
    location: 'text',
    locationName: 'text',
    millisecondsAudio: 'int',
    networkUri: 'text',
    photoId: 'text',
    sourceId: 'int',
    sourceType: 'text',
    uniqueNumber: 'int',
    userId: 'int',
    calendarUuid: 'int',
    sentBytes: 'int',
    words: 'list',
  },
  derived: ['words'],
  shown: isForUser,
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync', 'uniqueNumber', 'photoId', ['sourceType', 'createDateTime'], ['photoId', 'sourceType'], 'calendarId'],
})
