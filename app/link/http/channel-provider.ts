/*
 * Fetches the channels, or one channel's sub-channels by putting its id at the end of the path.
 */
import { paths } from '#protocol/names.ts'
import { BaseProvider } from './base-provider.ts'

/** Calls about the community's channels. */
export class ChannelProvider extends BaseProvider {
  static readonly instance = new ChannelProvider()

  getChannelList() {
    return this.postForMessage(paths.channels)
  }

  getSubChannelList(channelId: number) {
    return this.postForMessage(paths.subChannels + channelId)
  }
}
