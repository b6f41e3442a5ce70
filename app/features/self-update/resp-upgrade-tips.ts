/*
 * Reads the server's notice about a new version into an object with its pages, title and two
 * flags. The flags and the title go through `required`, while gaps in a page become empty texts.
 * Loading the module also registers the type.
 */
import { toModels, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { required } from '#app/data/user/required.ts'

/** A page about something new. */
export interface UpgradeModel {
  image: string
  title: string
  description: string
}

const readPage = ({ image, title, description }: JsonMap): UpgradeModel => ({
  image: toText(image) ?? '',
  title: toText(title) ?? '',
  description: toText(description) ?? '',
})

/**
 * Nothing is converted: 1 or 'true' gives undefined, just like a missing flag.
 */
const toFlag = (value: unknown) => (typeof value === 'boolean' ? value : undefined)

/** The server tells what a new version brings. */
export class RespUpgradeTips {
  static readonly typeName = 'RespUpgradeTips'
  isShowTips = false
  future: UpgradeModel[] = []
  title = ''
  isForceUpgrade = false

  static fromJson(json: JsonMap) {
    return Object.assign(new RespUpgradeTips(), {
      isShowTips: required(json, 'is_show_tips', toFlag),
      future: toModels(json.future, readPage),
      title: required(json, 'title', toText),
      isForceUpgrade: required(json, 'is_force_upgrade', toFlag),
    })
  }
}
registerType(RespUpgradeTips)
