/*
 * Carries the ledger of coins between the app and the server. A request names the tab, the
 * calendar and the last entry that the list already has, and asks for 50 rows; the answer turns
 * them into models. The keys of the server are translated in fromJson and toJson alone, and
 * loading the module registers the types.
 */
import { toBoolean, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { ReqList } from '#app/kit/lists/paged/req-list.ts'

/** Coins that the user has earned or spent. */
export class DbQuenletRecords {
  static readonly typeName = 'DbQuenletRecords'
  id = 0
  title = ''
  amount = 0
  isIncome = false
  createdAt?: WallTime

  /**
   * The time alone is read without the check for required fields, in keeping with the optional
   * property.
   */
  static fromJson(json: JsonMap) {
    return Object.assign(new DbQuenletRecords(), {
      id: required(json, 'id', () => integerOf(json, 'id')),
      title: required(json, 'title', toText),
      amount: required(json, 'amount', () => integerOf(json, 'amount')),
      isIncome: required(json, 'is_income', toBoolean),
      createdAt: parseTime(json.created_at),
    })
  }
}

/** Which of them a list shows. */
export const LedgerTab = { all: 0, earned: 1, spent: 2 } as const
/**
 * The union of 0, 1 and 2, taken from the object above, so that a new tab needs an entry only
 * there.
 */
export type LedgerTab = (typeof LedgerTab)[keyof typeof LedgerTab]

export class ReqQuenletRecordsList extends ReqList<DbQuenletRecords> {
  static override readonly typeName = 'ReqQuenletRecordsList'
  private readonly tab: LedgerTab
  /** The one that the page works in; the coins are the user's in all of them. */
  private readonly calendar?: Pick<DbAppsCalendar, 'uuid' | 'remoteId'>

  constructor(tab: LedgerTab, calendar?: ReqQuenletRecordsList['calendar']) {
    super(DbQuenletRecords)
    this.tab = tab
    this.calendar = calendar
  }

  /**
   * Without a calendar both of its keys are 0, and so is last_id as long as no entry is known. The
   * key is_income carries the number of the tab here, 2 for what was spent, while in a row of the
   * answer it is a boolean.
   */
  override toJson(): JsonMap {
    return {
      user_id: getUserId(),
      calendar_id: this.calendar?.remoteId ?? 0,
      calendar_uuid: this.calendar?.uuid ?? 0,
      last_id: this.lastId ?? 0,
      limit: 50,
      is_income: this.tab,
    }
  }
}

export class RespQuenletRecordsList {
  static readonly typeName = 'RespQuenletRecordsList'
  records: DbQuenletRecords[] = []

  static fromJson({ records }: JsonMap) {
    return Object.assign(new RespQuenletRecordsList(), { records: toModels(records, DbQuenletRecords.fromJson) })
  }
}

for (const type of [DbQuenletRecords, ReqQuenletRecordsList, RespQuenletRecordsList]) registerType(type)
