/*
 * Keeps the album page's cards and years up to date and brings new photos in. Two live queries
 * follow the file and tag tables, so an import has nothing to refresh: saved rows reach the page
 * by themselves. Chosen photos are held as a draft during the import, and a draft found at the
 * start goes through the same import again.
 */
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-asset.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { isInAlbum } from './album-files.ts'
import { readOverview, type Summary } from './album-overview.ts'
import { readYears, type AlbumYear } from './album-years.ts'
import { importPhotos, takePhoto } from './import-photos.ts'
import { ImportedMarks } from './imported-marks.ts'

/** The album of one child: what the family has put into it, from whichever phone. */
export class CloudPhotoController extends BaseController {
  summaries: readonly Summary[] = []
  years: readonly AlbumYear[] = []
  reading!: FollowedRows
  /** On their way into the album; they go on when the page opens again, should the app end meanwhile. */
  private chosen: readonly PhotoAsset[] = []

  override onInit() {
    const calendar = this.currentCalendar
    // Both tables are followed because years and the tag card depend on tags as well as on files.
    const follow = <T>(read: () => Promise<T>, show: (found: T) => unknown) => liveQuery([dbFileInfos, dbTags], read, show)
    const counting = this.own(follow(() => readOverview(calendar), (summaries) => (this.summaries = summaries)))
    this.reading = this.own(new FollowedRows(() => follow(() => readYears(calendar), (years) => (this.years = years))))
    // The first sight waits for both queries, cards and years.
    this.firstSight = Promise.all([counting.shown, this.reading.shown])
    keepDraft(this, `album ${calendar.uuid}`, () => this.chosen, (chosen) => this.import(chosen))
  }

  async addPhotos() {
    const calendar = this.currentCalendar
    // Made anew for each picking, since a mark is looked up once and wouldn't notice later
    // changes.
    const marks = new ImportedMarks(calendar)
    const chosen = await pickTessalyAssets({
      maxAssets: 1000,
      kinds: AssetKinds.image | AssetKinds.video,
      pageSize: 80,
      gridCount: 4,
      isUploadCloud: (asset) => marks.has(asset),
      // The mark shown in the grid may still be on its way, so choosing asks the store itself.
      selectPredicate: async (asset) => !(await isInAlbum(calendar, asset)),
    })
    // Nothing happens when the picker answers with nothing or an empty list.
    if (chosen?.length) await this.import(chosen)
  }

  async takePhoto() {
    await tryToAdd(() => takePhoto(this.currentCalendar))
  }

  private async import(assets: readonly PhotoAsset[]) {
    // Set before the work begins, so that the draft covers the whole import. Repeating the full
    // list does no harm: photos already in the album are skipped.
    this.chosen = assets
    const failures = await atWork(() => importPhotos(assets, this.currentCalendar))
    // Photos that failed are dropped from the draft, too, and aren't tried again at the next
    // opening.
    this.chosen = []
    // One message serves for all failures: their number, and the reason of the first.
    if (failures[0]) snackbar('错误', `${failures.length} 个照片或视频没有导入：${failures[0].message}`)
  }
}
