import { eventBus } from '#app/base/events.ts'
import { PostListEvent } from '#app/data/app-events/post-list-event.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { closeAllDialogs, showProgressDialog } from '#app/kit/feedback/progress.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { ComposeController } from './compose-controller.ts'
import { ReqNewPostParams } from './req-new-post-params.ts'
import { storeBody } from './store-body.ts'
import { tellObstacle } from './tell-obstacle.ts'

const dialogId = 'new-post'

/** Writes a post, or changes the one that it is given: that shows the change when the server has stored it. */
export class NewPostController extends ComposeController<PostModel | undefined, PostModel> {
  readonly field = new QnRichTextEditingController()

  override onInit() {
    if (this.argv) {
      this.field.text = this.argv.getContent()
      this.pictures.show(this.argv.images)
    }
    this.keepAs(this.argv ? `post ${this.argv.id}` : 'post')
  }

  /** A new post begins with its pictures. */
  override async onReady() {
    if (!this.argv && !this.draft.value) await this.choosePictures()
  }

  async choosePictures() {
    await this.pictures.choose()
    this.closeWithoutPictures()
  }

  async takePictures() {
    await this.pictures.shoot()
    this.closeWithoutPictures()
  }

  protected async submit() {
    const { field, pictures } = this
    if (!field.text || pictures.isEmpty) return tellObstacle('请添加一张配图和一段文字')
    const arrival = await this.waitForPictures()
    if (arrival === 'left') return false
    if (!arrival || pictures.isEmpty) return tellObstacle('图片上传失败,请重新上传')
    await showProgressDialog({ dialogId })
    return tryCall(() => this.store()).finally(() => closeAllDialogs(dialogId))
  }

  /** The user may go back to his words meanwhile: then nothing is sent. */
  private async waitForPictures() {
    const { promise: left, resolve } = Promise.withResolvers<'left'>()
    await showProgressDialog({ dialogId, onDismiss: () => resolve('left') })
    return Promise.race([this.pictures.arrive(), left]).finally(() => closeAllDialogs(dialogId))
  }

  private async store() {
    const { text: say, images } = this.written
    const content = Object.assign(new VoiceRecordContext(), this.argv?.getContextModel(), { say, images })
    const request = ReqNewPostParams.of({ content, edited: this.argv })
    const post = await storeBody(request, PostModel, 'post', '提交失败,请稍后重试')
    await this.draft.keep('')
    eventBus.fire(new PostListEvent(post, this.argv !== undefined))
    this.popAndBack(post)
  }

  private closeWithoutPictures() {
    if (this.isEmpty) this.popAndBack()
  }
}
