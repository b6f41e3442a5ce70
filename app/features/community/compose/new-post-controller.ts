/*
 * Takes a post from its first words to the server and holds an edit together with the version that
 * it started from. Opening fills the page from the post, then from the draft, then joins in
 * anything newer. Sending checks the words, waits for the pictures, and stores; success empties
 * the draft, fires the event and closes the page, while failure leaves it open. The field edited
 * ties these steps together and is kept in the draft, so joining still works after a restart.
 */
import { eventBus } from '#app/base/events.ts'
import { PostListEvent } from '#app/data/app-events/post-list-event.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { ComposeController, type Written } from './compose-controller.ts'
import { editedPost, isNewer, whatSays, type EditedPost } from './edited-post.ts'
import { ReqNewPostParams } from './req-new-post-params.ts'
import { storeBody } from './store-body.ts'
import { tellObstacle } from './tell-obstacle.ts'


interface Entered extends Written {
  edited?: EditedPost
}

/** Writes a post, or changes the one that it is given: that shows the change when the server has stored it. */
export class NewPostController extends ComposeController<PostModel | undefined, PostModel> {
  readonly field = new QnRichTextEditingController()
  private edited?: EditedPost

  /**
   * The order matters: a draft replaces the post's own words, and only then is the newer version
   * joined, or the draft would overwrite the result.
   */
  override onInit() {
    const { argv } = this
    if (argv) {
      this.edited = editedPost(argv)
      this.write(whatSays(argv))
    }
    this.keepAs(argv ? `post ${argv.id}` : 'post')
    return this.takeNewest()
  }

  override get written(): Entered {
    return { ...super.written, edited: this.edited }
  }

  protected override bringBack(entered: Entered) {
    this.edited = entered.edited ?? this.edited
    return super.bringBack(entered)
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
    // Asked again because isEmpty is false while pictures are still being chosen, and that choice
    // may have ended with none.
    if (!arrival || pictures.isEmpty) return tellObstacle('图片上传失败,请重新上传')
    return atWork(() => tryCall(() => this.store()))
  }

  /** The user may go back to his words meanwhile: then nothing is sent. */
  private async waitForPictures() {
    // Leaving ends only the waiting; the uploads go on in their queue.
    const { promise: left, resolve } = Promise.withResolvers<'left'>()
    return atWork(() => Promise.race([this.pictures.arrive(), left]), { onDismiss: () => resolve('left') })
  }

  private async store() {
    const { argv, edited, written: { text: say, images } } = this
    // Later sources win: the post's other content is carried over, and only say and images are
    // replaced.
    const content = Object.assign(new VoiceRecordContext(), argv?.getContextModel(), { say, images })
    const request = ReqNewPostParams.of({ content, edited: argv, updatedAt: edited?.updatedAt })
    // Noted before sending, since the words may arrive although the answer is lost. Joining then
    // knows them as sent from here and doesn't take them for somebody else's change.
    if (edited) this.edited = { ...edited, versions: [...edited.versions, { text: say, images }] }
    const post = await storeBody(request, PostModel, 'post', '提交失败,请稍后重试').catch(async (error) => {
      await this.takeNewest()
      throw error
    })
    await this.draft.keep('')
    eventBus.fire(new PostListEvent(post, argv !== undefined))
    this.popAndBack(post)
  }

  /** What the user has saved on another phone since he began here comes in beside what he writes. */
  private async takeNewest() {
    if (!this.argv || !this.edited || !isNewer(this.argv, this.edited)) return
    const { joinWritten } = await import('./join-written.ts')
    // Reads written after the import, so words typed meanwhile are included. The base moves on
    // only afterwards, as joining needs the old versions.
    this.write(joinWritten({ known: this.edited.versions, ours: this.written, theirs: whatSays(this.argv) }))
    this.edited = editedPost(this.argv)
  }

  private write({ text, images }: Written) {
    this.field.text = text
    this.pictures.show(images)
  }

  private closeWithoutPictures() {
    if (this.isEmpty) this.popAndBack()
  }
}
