import { toModel, toModels, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { DbUser } from '#app/data/user/db-user.ts'
import { ReqList } from '#app/kit/lists/paged/req-list.ts'
import { PostChannel } from './channels.ts'

/**
 * Asks for a page of posts. `service` is "getWishingTree", a channel's `identify`, or, with the owner's id as
 * `channelId`, what a homepage shows or tells: "homepage_vlog", "homepage_favorite", "homepage_open", "homepage_like".
 */
export class ReqPost extends ReqList<PostModel> {
  static override readonly typeName: string = 'ReqPost'
  /** Of hearts: sent again, they count once. */
  private readonly uuid?: number

  constructor(service: string, { uuid, ...values }: { channelId?: number; lastId?: number; uuid?: number } = {}) {
    super(PostModel, { service, ...values })
    this.uuid = uuid
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), ...(this.uuid && { uuid: this.uuid }) }
  }

  /** Whether a new post belongs to this list. The home feed shows it when it is asked for again. */
  takes({ userId, channelId }: PostModel) {
    const owners: Record<string, number | undefined> = { homepage_vlog: userId, homepage_favorite: undefined }
    const owner = this.service in owners ? owners[this.service] : channelId
    return owner !== undefined && owner === this.channelId
  }
}

/** A page of posts; the server has more where there are ten. */
export class RespPostList {
  static readonly typeName = 'RespPostList'
  posts: PostModel[] = []
  /** Their authors. */
  users: DbUser[] = []
  channel?: PostChannel

  static fromJson(json: JsonMap) {
    return Object.assign(new RespPostList(), {
      posts: toModels(json.posts, PostModel.fromJson),
      users: DbUser.fromJsonArray(json.users),
      channel: toModel(json.channel, PostChannel.fromJson),
    })
  }
}

for (const type of [ReqPost, RespPostList]) registerType(type)
