import { eventBus } from '#app/base/events.ts'
import { HomeLoaddingCompleted } from '#app/data/app-events/home-loadding-completed.ts'
import { BaseController } from '#app/kit/controller.ts'
import { loadOnceConnected } from '#app/kit/lists/load-once-connected.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { ChannelProvider } from '#app/link/http/channel-provider.ts'
import { Channels, type SystemChannel, type UserChannel } from './channels.ts'
import { SubChannelListController } from './sub-channel-list-controller.ts'

interface LeftModel {
  /** "mytindra" for the user's own list, "channel", or what a built-in channel says. */
  type?: string
  icon?: string
  /** Where a built-in channel leads. */
  url?: string
  channel?: UserChannel
}

const home: LeftModel = { type: 'mytindra' }
const ofSystem = ({ type, icon, url }: SystemChannel): LeftModel => ({ type, icon, url })
const ofUser = (channel: UserChannel): LeftModel => ({ type: 'channel', icon: channel.icon, channel })

/** What stands in the rail, and what of it the rest of the page shows. */
export class DashboardController extends BaseController {
  entries = [home]
  selectedEntry = home
  subChannels?: SubChannelListController
  readonly channels = new MoreRows(() => this.loadData())

  /** Parts of the page wait for the event. */
  override onReady() {
    loadOnceConnected(this, this.channels)
    return this.channels.load()
  }

  get isLoading() {
    return this.channels.state === 'waiting' || this.channels.state === 'loading'
  }

  changeIndex(entry: LeftModel) {
    if (entry === this.selectedEntry) return
    const { subChannels: last } = this
    this.selectedEntry = entry
    this.subChannels =
      entry.channel && this.addAutoDisposeController(new SubChannelListController(), entry, entry.channel)
    if (last) this.disposeViewController(last)
  }

  private async loadData() {
    const reply = await ChannelProvider.instance.getChannelList()
    reply.isLoadUsers = false
    const { systemChannel, userChannel } = await reply.shouldBindWithResponse(Channels.fromJson)
    this.entries = [home, ...systemChannel.map(ofSystem), ...userChannel.map(ofUser)]
    eventBus.fire(new HomeLoaddingCompleted())
    return false
  }
}
