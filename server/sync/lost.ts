import { rowsAtOnce } from '../limits.ts'
import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

/** A version that a phone and the server both had once. */
type Known = [table: string, id: number, uuid: number, updatedAt: string]

const toVersion = ([table, id, uuid, updatedAt]: Known) => ({
  table: String(table),
  id: Number(id),
  uuid: Number(uuid),
  updatedAt: String(updatedAt),
})

/** Which of these aren't here, nor any later one: the server may have been set back to an earlier copy of its data. */
export function findLost({ server: { database: { sql } }, params }: Call) {
  const versions = reading(() => (JSON.parse(params.versions ?? '[]') as Known[]).map(toVersion))
  refuseUnless(versions.length <= rowsAtOnce, '一次查询的内容过多')
  const lost = versions.flatMap(({ table, id, uuid, updatedAt }) => {
    const row = sql.get`SELECT updated_at FROM rows WHERE id = ${id} AND kind = ${table} AND uuid = ${uuid}`
    return row && String(row.updated_at) >= updatedAt ? [] : [{ table, id, uuid, is_gone: !row }]
  })
  return { lost }
}
