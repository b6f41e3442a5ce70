import { getCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbFileInfos, type DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { getNimbraUniqueNumber } from '#app/data/file/file-reference.ts'
import { fromUrl } from '#app/data/file/from-url.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { waitingFiles } from '#app/data/file/waiting-files.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { arrangePhotos } from '#app/data/menstruation/record-photos.ts'
import { modeOfEdited, staysHere } from '#app/data/record/storage-mode.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { showReviewPhotoAndAvPlayer } from '#app/features/viewer/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { saveEdit } from '../detail/save-edit.ts'
import { addPhoto } from './add-photo.ts'

const most = 16

/** The record itself says which photos there are: other pages and other phones change them, too. */
export class PhotoManagerController extends BaseController<DbMenstruation> {
  isEditMode = false
  isPicking = false
  /** So many chosen photos aren't in the record yet. */
  arriving = 0
  private chosen: ReadonlySet<string> = new Set()
  /** Photos of the record that aren't on the server yet. */
  private waiting: readonly DbFileInfo[] = []

  override onInit() {
    this.addEver(() => this.images.length, (count) => (this.isEditMode &&= count > 0))
    const findWaiting = () => waitingFiles(this.images)
    this.own(liveQuery([dbFileInfos, dbMenstruations], findWaiting, (files) => (this.waiting = files)))
  }

  get event() {
    return this.argv
  }

  get images() {
    return this.event.voiceRecordContext.images
  }

  /** A photo may stand there twice, and be chosen in one place alone: each place has a name of its own. */
  get places() {
    return this.images.map((photo, index, all) => (all.indexOf(photo) === index ? photo : `${photo} ${index}`))
  }

  get selectedImages() {
    return this.places.filter((place) => this.chosen.has(place))
  }

  /** Nothing once the photo is where it belongs. */
  waitingFileOf(photo: string) {
    const number = getNimbraUniqueNumber(photo)
    return this.waiting.find((file) => file.uniqueNumber === number && !staysHere(file.storageMode))
  }

  /** It comes from its small picture, and the last one that was seen goes back to its own. */
  async showPhoto(index: number, thumbnailAt: (index: number) => Element | undefined) {
    const files = await Promise.all(this.images.map(fromUrl))
    const thumbnailOf = (_: DbFileInfo, index: number) => thumbnailAt(index)
    await showReviewPhotoAndAvPlayer(files, files[index]!, { prevController: this, thumbnailOf })
  }

  async addGalleryImage() {
    if (this.isPicking) return
    this.isPicking = true
    await tryToAdd(async () => {
      const assets = await pickTessalyAssets({ maxAssets: most, kinds: AssetKinds.image | AssetKinds.video })
      if (assets) await this.add(assets)
    })
    this.isPicking = false
    this.arriving = 0
  }

  toggleImageSelection(place: string) {
    this.chosen = this.chosen.symmetricDifference(new Set([place]))
  }

  toggleEditMode() {
    this.isEditMode = !this.isEditMode
    this.chosen = new Set()
  }

  /** A photo that nobody shows any more and that wasn't sent yet is forgotten. */
  async deleteSelectedImages() {
    const { event, images, places, chosen } = this
    const kept = images.filter((_, index) => !chosen.has(places[index]!))
    if (!(await saveEdit(event, () => arrangePhotos(event, images, kept), () => event.save({ yields: true })))) return
    this.chosen = new Set()
    const removed = images.filter((photo) => !kept.includes(photo))
    for (const file of await waitingFiles(removed)) await deleteFile(file)
  }

  private async add(assets: readonly PhotoAsset[]) {
    const { event } = this
    const calendar = getCalendar(event.calendarUuid) ?? this.currentCalendar
    const mode = modeOfEdited(event, calendar.getStorageModel())
    this.arriving = assets.length
    for await (const photo of filesOfAssets(assets, calendar, DbFileInfoSourceType.record, mode)) {
      if (!(await addPhoto(event, photo))) break
      this.arriving--
    }
  }
}
