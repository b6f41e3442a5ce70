/*
 * Loads the catalogue of things to put on and applies the one that the user taps. The categories
 * arrive together, and `currentCategoryIndex` says which is shown. An item with an upload
 * configuration first takes the user through picking and cropping a picture, whose address is then
 * sent along with the item.
 */
import { pickPhoto } from '#app/features/photo-picker/index.ts'
import { openCropEditor, UploadConfig } from '#app/features/profile/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ResponseUserCard } from '../rewards/reward-messages.ts'
import { ReqApplyDressUp, ReqDressUp, RespDressUp, type CategoryItem, type DressUpItem } from './dress-up-messages.ts'

const title = '装扮应用'

export class DressUpHomeController extends BaseController {
  categories: CategoryItem[] = []
  currentCategoryIndex = 0
  /** All come at once. */
  readonly catalogue = new MoreRows(() => this.loadDressUpData())
  private isUploading = false

  override onInit() {
    loadOnceConnected(this, this.catalogue)
    return this.catalogue.load()
  }

  /**
   * Undefined until the catalogue has come, or when the index lies outside it.
   */
  get currentCategory(): CategoryItem | undefined {
    return this.categories[this.currentCategoryIndex]
  }

  async onApplyDressUp(item: DressUpItem) {
    // Read before anything is awaited, so that turning to another category during the upload
    // doesn't change which one is sent.
    const category = this.currentCategory!
    const config = item.findAttr(UploadConfig)
    const customValue = config ? await this.onUploadCustomImage(config) : ''
    // Undefined means that no picture came of it, so nothing is applied. An empty text goes on: it
    // stands for an item that needs no picture.
    if (customValue === undefined) return
    const socket = WebSocketController.businessInstance
    if (!socket.isConnected) return snackbar(title, `没有网络，${item.name}还没有应用`)
    await tryCall(async () => {
      const reply = await socket.sendAsync(new ReqApplyDressUp(category, item, customValue), ResponseUserCard)
      // Thrown so that a missing answer doesn't run on to the message of success.
      if (!reply) throw new Error('The server has not answered')
      snackbar(title, `${item.name}已成功应用`, { icon: 'check_circle', backgroundColor: 'var(--accept)', snackPosition: 'bottom' })
    })
  }

  /** The address of the user's own picture, which goes up by itself. */
  private async onUploadCustomImage(config: UploadConfig) {
    // A second tap during picking or cropping ends here and applies nothing.
    if (this.isUploading) return undefined
    this.isUploading = true
    try {
      const file = await pickPhoto()
      // Without a picked file the editor isn't opened. `Object.assign` writes the file into the
      // item's `config` itself, not into a copy.
      const picture = file && (await openCropEditor(Object.assign(config, { file }), this))
      return picture?.getNetworkUri()
    } finally {
      this.isUploading = false
    }
  }

  private async loadDressUpData() {
    const reply = await WebSocketController.businessInstance.sendAsync(new ReqDressUp(), RespDressUp)
    // Thrown before the assignment, so a failed load leaves the categories as they were.
    if (!reply) throw new Error('The server has not answered')
    this.categories = reply.category
    return false
  }
}
