import { shallowReactive } from 'vue'
import type { Postcomments } from '#app/data/community/postcomments.ts'
import { ChannelType } from './comment-requests.ts'
import { readComments } from './read-comments.ts'

/** A comment on a post with its replies, wherever they come from: along with it, asked for, or just written. */
export class CommentThread {
  readonly comment: Postcomments
  /** Written on the page that shows it. */
  readonly isNew: boolean
  /** What appears softly. */
  readonly newReplies = new Set<Postcomments>()
  isLoading = false
  private known: Postcomments[]
  /** The last of those that came in their order; what the user has written may stand far behind it. */
  private lastId: number
  private isWhole = false

  constructor(comment: Postcomments, { isNew = false } = {}) {
    this.comment = comment
    this.isNew = isNew
    this.known = comment.reply
    this.lastId = comment.reply.at(-1)?.id ?? 0
    return shallowReactive(this)
  }

  /** The oldest first. */
  get replies() {
    return this.known.filter(({ deleted }) => !deleted)
  }

  /** How many can still be asked for. */
  get rest() {
    return this.isWhole ? 0 : Math.max(this.comment.replyNumber - this.replies.length, 0)
  }

  addNew(reply: Postcomments) {
    this.newReplies.add(reply)
    this.add([reply])
  }

  /** The comment has come again: others may have answered it meanwhile, or deleted what they had said. */
  refresh() {
    const { reply, replyNumber } = this.comment
    const end = reply.length < replyNumber ? (reply.at(-1)?.id ?? 0) : Infinity
    this.known = this.known.filter((known) => known.id > end || reply.includes(known))
    this.add(reply)
    this.isWhole = false
  }

  async loadMore() {
    if (this.isLoading) return
    this.isLoading = true
    try {
      await this.loadPage()
    } finally {
      this.isLoading = false
    }
  }

  private async loadPage() {
    const { comment, lastId } = this
    const page = await readComments({ channelType: ChannelType.subComment, postId: comment.id, lastId })
    this.add(page.comments)
    this.lastId = page.comments.at(-1)?.id ?? lastId
    this.isWhole = page.isLast
  }

  private add(replies: readonly Postcomments[]) {
    this.known = [...new Set([...this.known, ...replies])].sort((one, other) => one.id - other.id)
  }
}
