import { debugLog } from '#app/base/log.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import type { FingersHearer, Movement, Point, Size } from '#app/kit/fingers/fingers.ts'
import { Pages } from '../pages.ts'
import { GalleryViewType, RecordPhotos } from './record-photos.ts'

interface Way {
  /** Before the first record of the list. */
  isPrevious: boolean
  /** Behind its last one. */
  isNext: boolean
}

/** Answers with the whole list, which has further records at one end, or with an empty one when there are no more. */
export type LoadRecords = (record: DbMenstruation, way: Way) => Promise<readonly DbMenstruation[]>

interface Opened {
  records: readonly DbMenstruation[]
  initialIndex: number
  load: LoadRecords
}

/** With fewer records than these beside the one in view, others are asked for. */
const least = 4

/** Up and down leads from record to record; all other movements belong to the photos of the one in view. */
export class EventGalleryController extends BaseController<Opened> implements FingersHearer {
  records!: Pages<DbMenstruation>
  private screen: Size = { width: 0, height: 0 }
  private isTurning?: boolean
  private isLoading = false
  private readonly ends = { isPrevious: false, isNext: false }
  private readonly photos = new Map<DbMenstruation, RecordPhotos>()

  override onInit() {
    const { records, initialIndex } = this.argv
    this.records = new Pages(records, initialIndex)
    this.gallery?.look()
    this.addEver(() => this.records.current, () => this.preloadData())
  }

  override onReady() {
    return this.preloadData()
  }

  photosOf(record: DbMenstruation) {
    const known = this.photos.get(record)
    if (known) return known
    const photos = new RecordPhotos(record)
    photos.fit(this.screen)
    this.photos.set(record, photos)
    return photos
  }

  onViewModeToggle(record: DbMenstruation) {
    const { SinglePhoto, MultiPhoto } = GalleryViewType
    const photos = this.photosOf(record)
    this.lookElsewhere(() => (photos.viewMode = photos.viewMode === MultiPhoto ? SinglePhoto : MultiPhoto))
  }

  fit(screen: Size) {
    this.screen = screen
    this.records.length = screen.height
    for (const photos of this.photos.values()) photos.fit(screen)
  }

  begin(at: Point) {
    this.isTurning = undefined
    this.records.hold()
    this.gallery?.begin(at)
  }

  move(movement: Movement) {
    this.isTurning ??= this.records.shift !== 0 || !this.gallery?.wants(movement)
    if (this.isTurning) this.records.turnBy(movement.dy)
    else this.gallery!.move(movement)
  }

  end(speed: Point) {
    if (!this.isTurning) this.gallery?.end(speed)
    this.lookElsewhere(() => this.records.settle(this.isTurning ? speed.y : 0))
  }

  tap() {
    this.gallery?.tap()
  }

  doubleTap(at: Point) {
    this.gallery?.doubleTap(at)
  }

  hold(isHeld: boolean) {
    this.gallery?.hold(isHeld)
  }

  get gallery() {
    return this.photosOf(this.records.current).gallery
  }

  private lookElsewhere(turn: () => void) {
    const left = this.gallery
    turn()
    if (this.gallery === left) return
    left?.current.leave()
    this.gallery?.look()
  }

  /** The user turns on meanwhile: after each answer it is looked at anew what lies beside the record that he sees now. */
  private async preloadData() {
    if (this.isLoading) return
    this.isLoading = true
    try {
      for (let way = this.wayOfNeed(); way; way = this.wayOfNeed()) await this.extend(way)
    } catch (error) {
      debugLog('Further records were not read', { error, tag: 'viewer' })
      snackbar('错误', '更多记录没有读取成功，翻页时会再试')
    } finally {
      this.isLoading = false
    }
  }

  private wayOfNeed(): keyof Way | undefined {
    const { index, count } = this.records
    if (index < least && !this.ends.isPrevious) return 'isPrevious'
    return count - 1 - index < least && !this.ends.isNext ? 'isNext' : undefined
  }

  private async extend(way: keyof Way) {
    const { records } = this
    const all = await this.argv.load(records.current, { isPrevious: false, isNext: false, [way]: true })
    const isFurther = all.length > records.count && all.includes(records.current)
    if (isFurther) records.replace([...all])
    else this.ends[way] = true
  }
}
