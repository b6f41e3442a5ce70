import { getColor } from '#app/base/colors.ts'
import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { toInteger, toList, toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { Mirror } from '#app/store/mirror.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'
import { AppsForm } from './apps-form.ts'

export const DbAppsCategory = {
  none: 'none',
  category: 'category',
  status: 'status',
  custom: 'custom',
  /** The entry form shows the children as tabs, and a record is stored under the chosen one. */
  tabBar: 'tabBar',
} as const
export type DbAppsCategory = EnumOf<typeof DbAppsCategory>

const categoryOfCode: Record<number, DbAppsCategory> = { 1: 'category', 2: 'status', 10: 'custom', 12: 'tabBar' }

export const DbAppsAttribute = {
  icon: 'icon',
  iconColor: 'iconColor',
  homeApps: 'homeApps',
  guidList: 'guidList',
  optionHomeDisplayTitle: 'optionHomeDisplayTitle',
  optionRoute: 'optionRoute',
  unit: 'unit',
} as const
export type DbAppsAttribute = EnumOf<typeof DbAppsAttribute>

/** One type of record. The server decides which there are. */
export class DbApps extends AttributeMixin(Row) {
  static readonly typeName = 'DbApps'
  /** The server's number, which is the same on all devices. */
  id = 0
  category: DbAppsCategory = DbAppsCategory.none
  childIds = '[]'
  createdAt?: WallTime
  /** What every record of this type carries. */
  formName = ''
  isCate = 0
  name = ''
  options = '{}'
  sort = 0
  title?: string
  updatedAt?: WallTime

  static fromJson(json: JsonMap): DbApps {
    const app = DbApps.of({
      id: required(json, 'id', toInteger),
      createdAt: parseTime(json.created_at),
      updatedAt: parseTime(json.updated_at),
      name: required(json, 'name', toText),
      title: toText(json.title),
      children: toList(json.children, Number),
      sort: required(json, 'sort', toInteger),
      options: toText(json.options) ?? '{}',
      isCate: required(json, 'is_cate', toInteger),
      formName: required(json, 'form_name', toText),
      category: readCategory(json.category),
    })
    app.resetIsCate()
    return app
  }

  static fromJsonArray(json: unknown): DbApps[] {
    return toList(json, (element) => DbApps.fromJson(element as JsonMap))
  }

  toJson(): JsonMap {
    return {
      id: this.id,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      name: this.name,
      title: this.title ?? null,
      children: this.children,
      sort: this.sort,
      options: this.options,
      is_cate: this.isCate,
      form_name: this.formName,
      category: this.category === DbAppsCategory.none ? DbAppsCategory.category : this.category,
    }
  }

  /** The ids of the types below this one, in their order. */
  get children(): number[] {
    return toList<number>(this.childIds)
  }
  set children(ids) {
    this.childIds = writeJson(ids)
  }

  get attributeMixin() {
    return this.options
  }
  set attributeMixin(text) {
    this.options = text
  }

  resetIsCate() {
    if (this.category === DbAppsCategory.none) this.category = categoryOfCode[this.isCate] ?? DbAppsCategory.none
  }

  getSubApps(): DbApps[] {
    return getApps(this.children)
  }

  get forms(): AppsForm {
    return this.findAttr(AppsForm, 'setting_form') ?? new AppsForm()
  }

  getIcon() {
    return this.getAttr(DbAppsAttribute.icon, toText)
  }

  getIconColor() {
    return getColor(this.getAttr(DbAppsAttribute.iconColor, toText))
  }
}

/** "category" on the wire also stands for none: the code tells. */
function readCategory(text: unknown) {
  const category = toEnum(text, DbAppsCategory) ?? DbAppsCategory.none
  return category === DbAppsCategory.category ? DbAppsCategory.none : category
}

export const dbApps = defineCollection({
  type: DbApps,
  columns: {
    id: 'int',
    category: 'text',
    childIds: 'text',
    createdAt: 'time',
    formName: 'text',
    isCate: 'int',
    name: 'text',
    options: 'json',
    sort: 'int',
    title: 'text',
    updatedAt: 'time',
  },
  unique: ['id'],
  indexes: ['formName'],
})

/** The whole catalogue, filled before the first page. */
export const apps = new Mirror(dbApps)

/** None for a type that this app doesn't know. */
export const getApp = apps.by(({ id }) => [id])

export const getAppFormName = apps.by(({ formName }) => [formName])

/** Those of the types that this app knows. */
export const getApps = (ids: readonly number[]) => ids.flatMap((id) => getApp(id) ?? [])
