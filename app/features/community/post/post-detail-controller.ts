import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { randomBelow } from '#app/base/random.ts'
import { now } from '#app/base/time.ts'
import { PostCommentEvent } from '#app/data/app-events/post-comment-event.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import type { Postcomments } from '#app/data/community/postcomments.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { tellFailure } from '#app/kit/feedback/try-call.ts'
import { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { PostListSharedCache } from '../cache/post-list-shared-cache.ts'
import { PostOperationType } from '../cache/post-like-collection-request.ts'
import { showCommentComposer } from '../compose/show-comment-composer.ts'
import { CommentThread } from './comment-thread.ts'
import { readComments } from './read-comments.ts'

export interface ShownPost {
  post: PostModel
  /** The post is stored on the phone, and so is each newer version of it. */
  isSaveLocal?: boolean
  /** The user wants to write a comment at once. */
  openCommentPanel?: boolean
}

const hints = ['说点什么...', '说说你的想法', '写下评论', '分享你的观点', '参与讨论', '来条评论吧', '留下你的看法', '发表评论']

export const getReplyHint = () => hints[randomBelow(hints.length)]!

const cache = PostListSharedCache.instance

/** A post with its comments, and whom the user is about to answer. */
export class PostDetailController extends BaseController<ShownPost> {
  readonly scrollController = new ScrollController()
  readonly older = new MoreRows(() => this.loadMoreComment())
  /** What the user is writing; it stays here while he looks elsewhere. */
  readonly textEditingController = new QnRichTextEditingController()
  /** Whom the next comment answers; without it the post. */
  replyComment?: Postcomments
  replyHint = ''
  /** The newest first. */
  private threads: CommentThread[] = []
  /** The last comment that came with a page. */
  private lastId = 0
  /** While the sheet for a comment is open. */
  private writing?: Promise<void>
  /** How many comments the server counted last; the first time the page is on its way. */
  private toldNumber = Infinity

  get postModel() {
    return this.argv.post
  }

  get commentList() {
    return this.threads.filter(({ comment }) => !comment.deleted)
  }

  /** The comment on the post under which the next reply stands; 0 for a comment on the post itself. */
  get replyCommentId() {
    return this.replyComment ? this.replyComment.parentId || this.replyComment.id : 0
  }

  override onInit() {
    this.replyHint = `回复 ${cache.getUser(this.postModel.userId).getUserName()}`
    this.own(WebSocketController.businessInstance.addListener(PostModel, (post) => this.hear(post)))
    this.eventListen(PostCommentEvent, ({ comment }) => this.show(comment))
    this.addEver(() => this.postModel.deleted, () => this.leave())
    loadOnceConnected(this, this.older)
    this.eventListen(WebSocketStatusChange, ({ status }) => {
      if (status === QNWebSocketStatus.connected) void this.readAgain()
    })
    void this.older.load()
  }

  override onReady() {
    if (this.argv.openCommentPanel) void this.showCommentPanel()
  }

  /** Lets the user answer the comment, or whom he was answering last. */
  async showCommentPanel(comment?: Postcomments) {
    if (comment) this.selectReply(comment)
    await (this.writing = showCommentComposer(this))
  }

  selectReply(comment: Postcomments) {
    this.replyComment = comment
    this.replyHint = `回复 ${cache.getUser(comment.userId).getUserName()} `
  }

  clearReply() {
    this.replyComment = undefined
    this.replyHint = getReplyHint()
  }

  /** The server has stored what the user wrote here, or had done so when he sent it before. */
  async addComment(comment: Postcomments) {
    const thread = this.threadOf(comment)
    const isKnown = comment.parentId ? thread?.replies.includes(comment) : thread
    if (isKnown) return
    this.postModel.replyNumber++
    if (thread) thread.comment.replyNumber++
    this.show(comment)
    eventBus.fire(new PostCommentEvent(comment))
    if (comment.parentId) return
    await this.scrollController.scrollToRow(this.threadOf(comment))
  }

  /** Its replies go with it. */
  deleteComment(comment: Postcomments) {
    const parent = comment.parentId ? this.threadOf(comment)?.comment : undefined
    const gone = 1 + (comment.parentId ? 0 : comment.replyNumber)
    this.postModel.replyNumber = Math.max(this.postModel.replyNumber - gone, 0)
    if (parent) parent.replyNumber = Math.max(parent.replyNumber - 1, 0)
    cache.onOperationComment(PostOperationType.delete, comment)
  }

  /** The page goes with its post, but not while somebody is writing on it: his words are still his. */
  private async leave() {
    await this.writing
    this.popAndBack()
  }

  /** The one in which the comment stands. */
  private threadOf({ id, parentId }: Postcomments) {
    return this.threads.find(({ comment }) => comment.id === (parentId || id))
  }

  /** The list shows a failure, but not why. */
  private async loadMoreComment() {
    try {
      return await this.loadPage()
    } catch (error) {
      tellFailure(error)
      throw error
    }
  }

  private async loadPage() {
    const { id: postId, updatedAt } = this.postModel
    const { comments, isLast } = await readComments({ postId, updatedAt, lastId: this.lastId })
    const further = comments.filter((comment) => !this.threadOf(comment))
    this.threads = [...this.threads, ...further.map((comment) => new CommentThread(comment))]
    this.lastId = comments.at(-1)?.id ?? this.lastId
    return !isLast
  }

  /** The same post may be open on several pages. */
  private show(comment: Postcomments) {
    if (comment.postId !== this.postModel.id) return
    if (comment.parentId) this.threadOf(comment)?.addNew(comment)
    else if (!this.threadOf(comment)) this.threads = [new CommentThread(comment, { isNew: true }), ...this.threads]
  }

  private async hear(post: PostModel) {
    if (post !== this.postModel) return
    if (post.deleted) showToast('这条动态已被删除')
    const hasNew = post.replyNumber > this.toldNumber
    this.toldNumber = post.replyNumber
    if (hasNew) void this.showNewest()
    if (this.argv.isSaveLocal || post.deleted) await post.save()
  }

  /**
   * On a new line the server tells only who has asked, and nothing of what happened since the old one died. Comments of
   * which none has come yet are on their way, page by page.
   */
  private async readAgain() {
    if (!this.lastId && this.older.state !== 'ended') return
    const shown = this.commentList.map(({ comment }) => comment)
    const comments = await this.showNewest(this.lastId)
    for (const comment of shown) if (comments && !comments.includes(comment)) comment.deleted = now()
  }

  /** What others have written since the page was opened, or since the comment with that id. */
  private async showNewest(since = this.threads[0]?.comment.id ?? 0) {
    try {
      const comments = await this.readNewest(since)
      for (const comment of comments) this.threadOf(comment)?.refresh()
      const further = comments.filter((comment) => !this.threadOf(comment))
      this.threads = [...further.map((comment) => new CommentThread(comment)), ...this.threads]
      return comments
    } catch (error) {
      debugLog('New comments did not come', { error, tag: 'community' })
      return undefined
    }
  }

  /** While the phone had no network, more than a page may have been written. */
  private async readNewest(since: number, lastId = 0): Promise<Postcomments[]> {
    const { comments, isLast } = await readComments({ postId: this.postModel.id, lastId })
    const oldest = comments.at(-1)?.id ?? 0
    if (isLast || oldest <= since) return comments
    return [...comments, ...(await this.readNewest(since, oldest))]
  }
}
