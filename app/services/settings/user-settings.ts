import { toEnum } from '#app/base/enums.ts'
import { toBoolean } from '#app/base/json.ts'
import { parseTime } from '#app/base/time.ts'
import { ListMode } from '#app/data/community/list-mode.ts'
import { EventItemViewStyle } from '#app/data/menstruation/event-item-view-style.ts'
import { notices } from '#app/link/notices.ts'
import { haptics } from '#app/platform/haptics.ts'
import { permissions } from '#app/platform/permissions.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { observe } from '#app/store/row.ts'

interface Choice<T> {
  key: CacheAttribute
  reading: (value: unknown) => T | undefined
  /** What holds until the user chooses. */
  initial: () => T
}

const choice = <T>(key: CacheAttribute, reading: Choice<T>['reading'], initial: () => T): Choice<T> => ({ key, reading, initial })
const flag = (key: CacheAttribute, initial = () => false) => choice(key, toBoolean, initial)
const on = () => true

let known: { tellsPlace: boolean; rings: boolean } | undefined
const phone = () => (known ??= observe({ tellsPlace: false, rings: false }))
permissions.found.onChange(({ location, notifications = 'denied' }) =>
  Object.assign(phone(), { tellsPlace: location === 'granted', rings: ['granted', 'limited'].includes(notifications) }),
)

const choices = {
  /** Unless he has silenced this phone. The stored name says the opposite; nothing else reads it. */
  isApplicationNotification: flag(CacheAttribute.isCloseAllNotification, on),
  isPersonalizedDataPush: flag(CacheAttribute.isPersonalizedDataPush),
  isAllowAppUseMicrophone: flag(CacheAttribute.isAllowAppUseMicrophone, on),
  isHapticFeedback: flag(CacheAttribute.isHapticFeedback, on),
  isBackgroundMusic: flag(CacheAttribute.isBackgroundMusic),
  isZenMode: flag(CacheAttribute.isZenMode),
  /** Records carry the place where they are written. */
  locationEnabled: flag(CacheAttribute.locationEnabled, () => phone().tellsPlace),
  isShowHistoryData: flag(CacheAttribute.isShowHistoryData, on),
  dataSync: flag(CacheAttribute.dataSync, on),
  babyAnalysisForecastingEnabled: flag(CacheAttribute.babyAnalysisForecastingEnabled, on),
  babyQuickAddButtonEnabled: flag(CacheAttribute.babyQuickAddButtonEnabled, on),
  isShowUterineContractionTips: flag(CacheAttribute.isShowUterineContractionTips, on),
  /** Only its hour and minute count. */
  endOfDayTime: choice(CacheAttribute.endOfDayTime, parseTime, () => undefined),
  homeCardStyle: choice(
    CacheAttribute.homeCardStyle,
    (name) => toEnum(name, EventItemViewStyle),
    (): EventItemViewStyle => EventItemViewStyle.normal,
  ),
  /** How the posts of 心空 lie. */
  xinkongListType: choice(CacheAttribute.xinkongListType, (name) => toEnum(name, ListMode), (): ListMode => ListMode.carousel),
  /** The introduction of 心空 was shown. */
  isHeartSpace: flag(CacheAttribute.isHeartSpace),
}

type Settings = { -readonly [Name in keyof typeof choices]: ReturnType<(typeof choices)[Name]['initial']> }

async function store(key: CacheAttribute, value: unknown) {
  if ((await cacheSet(key, value)) === undefined) notices().snackbar('错误', '保存失败，请重试')
}

const accessors = Object.entries(choices).map(([name, { key, reading, initial }]: [string, Choice<unknown>]) => [
  name,
  { enumerable: true, get: () => cacheNow(key, reading) ?? initial(), set: (value: unknown) => void store(key, value) },
])

/**
 * What the user has chosen for himself. Pages that read it follow each change, also one made elsewhere; what is
 * assigned is stored. Whoever logs in next has his own.
 */
export const userSettings = Object.defineProperties({} as Settings, Object.fromEntries(accessors))

haptics.isWanted = () => userSettings.isHapticFeedback

/** The phone allows it, as far as it was asked, and its user wants it. */
export const mayRing = () => phone().rings && userSettings.isApplicationNotification
