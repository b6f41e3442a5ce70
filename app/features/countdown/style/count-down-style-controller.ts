import { toList, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { pickPhoto } from '#app/features/photo-picker/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import type { CountDownStyleBaseController } from '../cards/count-down-style-base-controller.ts'

export type CountdownTab = '主题' | '背景' | '字体颜色'

/** Fetched once, by the first card that is styled. */
let resources: JsonMap | undefined
let lastTab: CountdownTab = '背景'

/** Tries looks on a card. */
export class CountDownStyleController extends BaseController<CountDownStyleBaseController, boolean> {
  /** The pictures that are offered for this kind of card. */
  backgrounds: readonly string[] = []

  override onInit() {
    // Somebody else may delete the countdown.
    this.addEver(() => this.card.event.isDelete, () => this.popAndBack(true))
    return this.loadBackgrounds()
  }

  get card() {
    return this.argv
  }

  /** Only birthday cards are drawn with a colour scheme. */
  get tabs(): readonly CountdownTab[] {
    return this.card.event.isBirthdayCard() ? ['主题', '背景', '字体颜色'] : ['背景', '字体颜色']
  }

  /** The one that was used last, on whichever card. */
  get firstTab() {
    return Math.max(this.tabs.indexOf(lastTab), 0)
  }

  onTab(index: number) {
    lastTab = this.tabs[index]!
  }

  async onSelectPhoto() {
    try {
      const photo = await pickPhoto()
      if (photo) await this.card.tryPhoto(photo)
    } catch (error) {
      debugLog('The picture was not taken over', { error, tag: 'countdown' })
      showToast('图片无法使用，请换一张再试')
    }
  }

  /** Without them there are still the user's own photos. */
  private async loadBackgrounds() {
    try {
      resources ??= await downloadResources()
    } catch (error) {
      return debugLog('The backgrounds of cards could not be loaded', { error, tag: 'countdown' })
    }
    const offered = resources[`${this.card.event.getCountdownDaysCardType()}_background`]
    this.backgrounds = toList(offered).filter((address) => typeof address === 'string')
  }
}

async function downloadResources() {
  const reply = await UserProvider.instance.getStaticResources('countdownDays')
  return reply.shouldBindWithResponse((payload) => payload)
}
