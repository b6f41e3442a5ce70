import type { Postcomments } from '#app/data/community/postcomments.ts'

/** The user has written a comment or a reply, and the server has stored it. */
export class PostCommentEvent {
  readonly comment: Postcomments

  constructor(comment: Postcomments) {
    this.comment = comment
  }
}
