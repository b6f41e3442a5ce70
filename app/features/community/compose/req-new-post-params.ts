import type { JsonMap } from '#app/base/json.ts'
import type { WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import type { PostModel } from '#app/data/community/post-model.ts'
import type { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'

/** Where posts go that are written in 心空 itself. */
const homeChannel = 1

/**
 * A new post, or a new version of one; the answer is a `RespListModel` with the stored one under "post". If another phone
 * has changed it meanwhile, its version comes instead, and a refusal.
 */
export class ReqNewPostParams {
  static readonly typeName = 'ReqNewPostParams'
  content?: VoiceRecordContext
  edited?: PostModel
  /** Of the version that was edited. */
  updatedAt?: WallTime

  static of(values: Partial<ReqNewPostParams>) {
    return Object.assign(new ReqNewPostParams(), values)
  }

  /** An edited post says its own number in place of its channel's. */
  toJson(): JsonMap {
    return {
      channel_id: this.edited?.id ?? homeChannel,
      content: this.content?.toJson() ?? {},
      is_edit: this.edited !== undefined,
      ...(this.updatedAt && { updated_at: this.updatedAt }),
    }
  }
}
registerType(ReqNewPostParams)
