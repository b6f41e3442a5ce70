import { toModels } from '#app/base/json.ts'
import { BaseController } from '#app/kit/controller.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { ChannelProvider } from '#app/link/http/channel-provider.ts'
import { SubChannel, type UserChannel } from './channels.ts'

/** Each choice of a channel has its own: what comes late for another one isn't shown. */
export class SubChannelListController extends BaseController<UserChannel> {
  data: SubChannel[] = []
  /** All come at once. */
  readonly loading = new MoreRows(async () => {
    const reply = await ChannelProvider.instance.getSubChannelList(this.argv.id!)
    this.data = toModels(await reply.responseMessage(), SubChannel.fromJson)
    return false
  })

  override onInit() {
    loadOnceConnected(this, this.loading)
    return this.loading.load()
  }
}
