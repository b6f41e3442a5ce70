/*
 * Holds the text and photos of a quick record and publishes them as one. Photos reach the list by
 * two ways, the picker and those still awaited from an earlier pick, and both go through
 * addAssets. Publishing hands the record context to the service together with the text's draft and
 * the photos' draft. The photos are released and the page closed after that call succeeds, so a
 * failure leaves the page open for another try.
 */
import { debugLog } from '#app/base/log.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { tryToAdd } from '#app/kit/feedback/try-call.ts'
import { AddedPhotos } from '#app/kit/fields/added-photos.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { AssetKinds, type PhotoAsset } from '#app/platform/photo-library.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'

/** A short text becomes a record of this moment, with the photos below it. */
export class CreateRecordController extends BaseController {
  text = ''
  readonly photos = new AddedPhotos()
  private isSaving = false
  private draft!: DbDraft

  override onInit() {
    this.draft = keepDraft(this, 'quick record', () => this.text, (text) => (this.text = text))
    this.photos.keep(this, `quick record photos ${this.currentCalendar.uuid}`)
  }

  override async onReady() {
    // Looked for once the page is ready; an empty answer skips the progress display.
    const awaited = await this.photos.findAwaited()
    if (awaited.length) await this.addAssets(awaited)
  }

  onAddGallery() {
    return tryToAdd(async () => {
      // One pick takes at most nine images. A pick that yields nothing adds nothing.
      const chosen = await pickTessalyAssets({ maxAssets: 9, kinds: AssetKinds.image })
      if (chosen?.length) await this.addAssets(chosen)
    })
  }

  /** Blanks alone make no record. The text stays until it is stored. */
  async onTextPublish() {
    // Awaited before the list is read, since what settles here may still change it.
    await this.photos.back
    const say = this.text.trim()
    const { all: photos, draft: photosDraft } = this.photos
    // Nothing is awaited between this check and setting the flag, so of two quick taps the second
    // finds it set and stops. The untrimmed text is tested: three blanks get past here, become an
    // empty `say`, and without photos merely empty the draft and close the page.
    if ((!this.text && !photos.length) || this.isSaving) return
    this.isSaving = true
    try {
      const recordContext = VoiceRecordContext.of({ say, images: photos.map((photo) => photo.getNetworkUri()) })
      const publication = { recordContext, drafts: [this.draft, photosDraft] }
      if (say || photos.length) await MenstruationServices.webSocketSendRecordContext(this.currentCalendar, publication)
      else await this.draft.keep('')
      // Takes the list read above, the same photos that went into the record.
      this.photos.release(photos)
      this.popAndBack()
    } catch (error) {
      // The service has told the user why.
      debugLog('Nothing was published', { error, tag: 'publish' })
    } finally {
      // Cleared after a failure too, or the button would do nothing on the next try.
      this.isSaving = false
    }
  }

  private addAssets(assets: readonly PhotoAsset[]) {
    return atWork(() => this.photos.addAssets(assets, this.currentCalendar))
  }
}
