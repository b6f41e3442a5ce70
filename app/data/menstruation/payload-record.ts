import { deepMerge, toMap, writeJson, type JsonMap } from '#app/base/json.ts'
import { readerNamed, typeNameOf, type NamedType } from '#app/base/types.ts'
import { getAppFormName, type DbApps } from '#app/data/apps/db-apps.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { patchJson } from '#app/store/json-text.ts'
import { DbMenstruationContext, DbMenstruationContextBase } from './context-base.ts'
import type { DbMenstruation } from './db-menstruation.ts'
import { follow, writeInto, type Payload, type ReadPayload } from './payloads.ts'

interface Payloads {
  /** The text from which the map was made. */
  text: string
  map: JsonMap
  held: Map<string, { payload: Payload; read: ReadPayload }>
}

const payloads = new WeakMap<object, Payloads>()

/** Keeps what a record holds as typed objects, all in one JSON object. */
export abstract class PayloadRecord extends AttributeMixin(SyncDbInterface) {
  /** The form of the record's type; "" is a voice record of the earliest days. */
  formName = ''
  /** The values of the entry form, and payloads under the names of their forms or classes. */
  dataString = ''

  /** What the record holds, as JSON. It follows the text, whoever changes that. */
  get data(): JsonMap {
    return payloadsOf(this).map
  }

  getValueFor<T = unknown>(key: string): T | undefined {
    return key === '' ? undefined : ((this.data[key] ?? undefined) as T | undefined)
  }

  /** The payload that is stored under its class's name. */
  getContext<T extends Payload>(type: NamedType<T>): T | undefined {
    return this.hold(type.typeName, fromEntry(type, type.typeName)) as T | undefined
  }

  /** A payload that chooses its fields from all that the record holds. */
  findContext<T extends Payload>(type: NamedType<T>, key = type.typeName): T | undefined {
    return this.hold(key, (map) => type.fromJson?.(map)) as T | undefined
  }

  /** Where the payload of the record's type lies. */
  get formKey(): string {
    return this.formName || 'voice_record'
  }

  /** With `isUpdateContext` false the payload stays in memory until the next `updateContext`. */
  setContext(payload: Payload, { isUpdateContext = true, key = typeNameOf(payload) ?? '' } = {}) {
    const type = payload.constructor as NamedType<Payload>
    const read = key === this.formKey ? fromForm(key) : fromEntry(type, key)
    payloadsOf(this).held.set(key, { payload, read })
    if (isUpdateContext) this.updateContext()
  }

  /** Writes all payloads back. What their classes don't know of the stored ones stays. */
  updateContext() {
    const { map, held } = payloadsOf(this)
    const written = [...held].reduce(
      (map, [key, { payload, read }]) => writeInto(map, key, payload, read),
      map,
    )
    this.writeData(written)
  }

  /** The payload of the record's type; one that this app doesn't know gets a general one. */
  getFormContext(app?: DbApps): DbMenstruationContextBase {
    const context = this.hold(this.formKey, fromForm(this.formKey)) as DbMenstruationContextBase
    context.data ??= this as unknown as DbMenstruation
    context.app ??= app ?? getAppFormName(this.formName)
    return context
  }

  /** Joins the values of an entry form with what the record holds. */
  mergeDataString(values: JsonMap) {
    const added = toMap(writeJson(values))
    if (!added) throw new TypeError('Only an object can be merged')
    this.writeData(deepMerge(this.data, added))
  }

  /** Writes only what differs, so that numbers elsewhere keep the form in which they came. */
  protected writeData(map: JsonMap) {
    const { data } = this
    const changed = Object.keys({ ...data, ...map }).filter(
      (key) => writeJson(data[key]) !== writeJson(map[key]),
    )
    const changes = Object.fromEntries(changed.map((key) => [key, map[key]]))
    if (!changed.length) return
    this.dataString = patchJson(this.dataString, changes)
    // The held payloads are written now: the next change that comes from elsewhere is theirs, too.
    payloadsOf(this)
  }

  private hold(key: string, read: ReadPayload) {
    const { map, held } = payloadsOf(this)
    const known = held.get(key)
    if (known) return known.payload
    const payload = read(map)
    if (payload) held.set(key, { payload, read })
    return payload
  }
}

const fromEntry =
  (type: NamedType<Payload>, key: string): ReadPayload =>
  (map) => {
    const entry = toMap(map[key])
    return entry && type.fromJson?.(entry)
  }

/** The entry form writes its values beside the payload, which lies under the form's name; the form's are newer. */
export const fromForm =
  (formName: string) =>
  (map: JsonMap): DbMenstruationContextBase => {
    const own = toMap(map[formName])
    const context = readerNamed(`${formName}_context`)?.({ ...own, ...map })
    return context instanceof DbMenstruationContextBase ? context : DbMenstruationContext.fromJson(own ?? {})
  }

function payloadsOf(record: { dataString: string }): Payloads {
  const { dataString: text } = record
  const known = payloads.get(record)
  if (known?.text === text) return known
  const made: Payloads = { text, map: toMap(text) ?? {}, held: known?.held ?? new Map() }
  payloads.set(record, made)
  if (known) followText(made, known.map)
  return made
}

function followText({ map, held }: Payloads, earlier: JsonMap) {
  for (const [key, { payload, read }] of held) {
    const [before, after] = [read(earlier), read(map)]
    if (before && !after) held.delete(key)
    else follow(payload, before, after)
  }
}
