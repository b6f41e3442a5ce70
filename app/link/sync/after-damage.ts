import { add } from '#app/base/time.ts'
import { DbKeyMap } from '#app/store/db-cache.ts'
import { reviewRescued } from '#app/store/rescue.ts'
import type { RowValues } from '#app/store/row-values.ts'
import type { Schema } from '#app/store/schema.ts'
import { isSyncTable } from '#protocol/synced-tables.ts'
import { arrivalKey } from './data-state.ts'
import { positionKeys } from './positions.ts'

/** When records were lost with a part of the file, the server sends all of them once more. */
reviewRescued((schema, values) => {
  const valueOf = (name: string) => schema.valueIn(values, name)
  if (schema.name === DbKeyMap.typeName) return isOutdated(String(valueOf('key'))) ? undefined : values
  return isSyncTable(schema.name) && valueOf('isSync') ? giveWay(schema, values) : values
})

const isOutdated = (key: string) => key.startsWith(positionKeys) || key === arrivalKey

/** A text may have lost its end without a sign: with an earlier time the server's version takes the row's place. */
const giveWay = ({ fields }: Schema, values: RowValues) =>
  values.map((value, index) =>
    fields[index - 1]?.name === 'updatedAt' && value ? add(String(value), { microseconds: -1 }) : value,
  )
