import type { JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { Postcomments } from '#app/data/community/postcomments.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { PostCommentRequest } from '../post/comment-requests.ts'
import type { PostDetailController } from '../post/post-detail-controller.ts'
import { ComposeController, type Written } from './compose-controller.ts'
import { storeBody } from './store-body.ts'
import { tellObstacle } from './tell-obstacle.ts'

const failure = '抱歉,评论提交时出现了一些问题。我们正在努力修复,请稍后再试。感谢您的理解与支持!'

interface Entered extends Written {
  /** The comment that it answers. */
  answered?: JsonMap
}

/** What the user writes to a post or a comment. It lives as long as the post's page: its sheet may come and go meanwhile. */
export class CommentController extends ComposeController {
  readonly detail: PostDetailController

  constructor(detail: PostDetailController) {
    super()
    this.detail = detail
  }

  get field() {
    return this.detail.textEditingController
  }

  override onInit() {
    this.keepAs(`comment ${this.detail.postModel.id}`)
  }

  override get written(): Entered {
    return { ...super.written, answered: this.isEmpty ? undefined : this.detail.replyComment?.toJson() }
  }

  /** Whom the user has just chosen he answers, also with words that were meant for another. */
  protected override bringBack(entered: Entered) {
    const { answered } = entered
    if (answered && !this.detail.replyComment)
      this.detail.selectReply(Postcomments.shownWithId(Number(answered.id)) ?? Postcomments.fromJson(answered))
    return super.bringBack(entered)
  }

  protected async submit() {
    await this.pictures.settled()
    const { text, images } = this.written
    const [{ replyComment }, pictures] = [this.detail, this.pictures.all]
    const request = this.requestFor(VoiceRecordContext.of({ say: text, images: [...images] }))
    if (!text.trim() && !images.length) return tellObstacle('请输入内容或者选择图片')
    if (!(await this.pictures.arrive())) return tellObstacle('图片上传失败,请重新上传')
    const comment = await store(request)
    if (!comment) return false
    this.pictures.release(pictures)
    if (this.field.text === text) this.field.text = ''
    if (this.detail.replyComment === replyComment) this.detail.clearReply()
    void this.detail.addComment(comment)
    // Nobody follows the words of a page that was left meanwhile.
    if (this.isEmpty) await this.draft.keep('')
    return true
  }

  private requestFor(content: VoiceRecordContext) {
    const { postModel, replyCommentId: parentId, replyComment } = this.detail
    return PostCommentRequest.of({ postId: postModel.id, content, parentId, replyUserId: replyComment?.userId ?? 0 })
  }
}

async function store(request: PostCommentRequest) {
  try {
    return await storeBody(request, Postcomments, 'Comment', failure)
  } catch (error) {
    debugLog('A comment was not stored', { error, tag: 'community' })
    snackbar('评论失败', (error as Error).message)
    return undefined
  }
}
