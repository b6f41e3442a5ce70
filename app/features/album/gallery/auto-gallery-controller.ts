/*
 * Holds the phone's photos of one chosen year, with the screenshots apart. Loading checks the
 * permission, reads the years from the index, runs a full sync first if there are none, and then
 * selects a year, which fills the groups that days and screenshots are computed from. This happens
 * on opening, on each return to the foreground and once permission is granted. Index progress that
 * reaches 1 reads the years anew, and a publish event closes the page.
 */
import { getUserId } from '#app/base/login.ts'
import { dayEnd, dayFrom, dayOf, partsOf, today, type Day } from '#app/base/time.ts'
import { EventPhotoAnalyzerProgress } from '#app/data/app-events/photo-events.ts'
import { PublishEvent } from '#app/data/app-events/publish-event.ts'
import { yearsWithPhotos } from '#app/data/file/album-photos.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { requestPhotoAndLocationPermission } from '#app/features/agreements/index.ts'
import { pickMultiCamera } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { syncAllPhotos } from '#app/services/photos/index-library.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow } from '#app/store/db-cache.ts'
import { showImportGalleryPhotoReview } from '../open-review.ts'
import { analyzePhoto, type PhotoGroup } from '../photo-analyzer.ts'

export interface DateDayGroup {
  key: Day
  rows: DbFileInfo[][]
}

/** The phone's photos, year by year and sorted by occasion. */
export class AutoGalleryController extends BaseController {
  /** Unknown until the phone has answered. */
  hasPermission?: boolean
  /** Something is still to come, if only the news that there is nothing. */
  isLoading = false
  importProgress = 0
  /** Newest first, and none without photos. */
  years: readonly number[] = []
  /**
   * Stays undefined as long as no year with photos is known.
   */
  selectedYear?: number
  isScreenshotGroupExpanded = false
  private groups: readonly PhotoGroup[] = []
  private isBusy = false

  override onInit() {
    this.eventListen(PublishEvent, () => this.popAndBack())
    this.eventListen(EventPhotoAnalyzerProgress, ({ progress }) => this.followIndex(progress))
    this.own(lifecycle.onChange((state) => state === 'resumed' && this.load()))
    return this.load()
  }

  /** What the library lost meanwhile is left out. */
  get days(): DateDayGroup[] {
    const events = this.groups.flatMap((group) => (group.type === 'all' ? group.photos : []))
    // A row whose photos are all deleted must go, since the grouping below reads the first photo
    // of each.
    const present = events.map(existing).filter((photos) => photos.length > 0)
    // The first photo left decides the day, so an occasion that runs past midnight stands whole
    // under the day of its newest photo.
    return [...Map.groupBy(present, ([newest]) => dayOf(newest!.createDateTime!))].map(([key, rows]) => ({ key, rows }))
  }

  get screenshots(): DbFileInfo[] {
    return this.groups.flatMap((group) => (group.type === 'screenshot' ? existing(group.photos) : []))
  }

  async onRequestPermission() {
    await this.once(async () => {
      if (await requestPhotoAndLocationPermission()) await this.load()
    })
  }

  async onCameraRotate() {
    await this.once(async () => {
      const photos = await pickMultiCamera(this.currentCalendar, 'record')
      // Not awaited, or isBusy would stay set, and block the permission request too, until the
      // user has left the review.
      if (photos) void showImportGalleryPhotoReview(photos[0]!, this, photos)
    })
  }

  toggleScreenshotGroupExpanded() {
    this.isScreenshotGroupExpanded = !this.isScreenshotGroupExpanded
  }

  async selectYear(year?: number) {
    this.selectedYear = year
    const groups = year === undefined ? [] : await groupGallery(year)
    // An answer for a year that was left meanwhile is dropped: whoever picks 2020 and then 2024
    // sees 2024, even if 2020 is ready last.
    if (year === this.selectedYear) this.groups = groups
  }

  /** The index keeps up with the library by itself; only who comes first waits for it. */
  private async load() {
    this.isLoading = true
    await tryToStore(async () => {
      this.hasPermission = await photoLibrary.isOpen()
      // Leaves only the inner function, so isLoading is still cleared below.
      if (!this.hasPermission) return
      await this.readYears()
      if (this.years.length) return
      await syncAllPhotos()
      await this.readYears()
    }, '照片没有整理完，请稍后再试')
    this.isLoading = false
  }

  private async followIndex(progress: number) {
    this.importProgress = progress
    // Without years it is left to load, which reads them after its own sync.
    if (progress === 1 && this.years.length) await this.readYears()
  }

  private async readYears() {
    this.years = await yearsWithPhotos(getUserId())
    const isThere = this.years.includes(this.selectedYear!)
    // Cameras with a wrong clock take photos of the future.
    const latest = this.years.find((year) => year <= partsOf(today()).year) ?? this.years[0]
    // Selects even an unchanged year again, so that its groups take in newly indexed photos.
    await this.selectYear(isThere ? this.selectedYear : latest)
  }

  /**
   * A second tap while the first is at work is ignored, not queued. The lock is shared by the
   * camera and the permission request, and is released after a failure too.
   */
  private async once(act: () => Promise<void>) {
    if (this.isBusy) return
    this.isBusy = true
    await act().finally(() => (this.isBusy = false))
  }
}

const existing = (photos: readonly DbFileInfo[]) => photos.filter((photo) => !photo.isAssetEntityDeleted())

/**
 * Covers the year from the start of 1 January to the end of 31 December. The cached setting is
 * read at each call, and 60 applies if there is none.
 */
const groupGallery = (year: number) =>
  analyzePhoto(dayFrom(year), dayEnd(dayFrom(year, 12, 31)), cacheNow<number>(CacheAttribute.importPhotoValidTime) ?? 60)
