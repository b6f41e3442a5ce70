import { rowsAtOnce } from '../limits.ts'
import { reading, refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

/** A version that a phone and the server both had once. */
type Known = [kind: string, id: number, uuid: number, updatedAt: string]

/** Which of these aren't here, nor any later one: the server may have been set back to an earlier copy of its data. */
export function findLost({ server: { database: { sql } }, params }: Call) {
  const versions = reading(() => (JSON.parse(params.versions ?? '[]') as Known[]).map(([...version]) => version))
  refuseUnless(versions.length <= rowsAtOnce, '一次查询的内容过多')
  const lost = versions.flatMap(([kind, id, uuid, updatedAt]) => {
    const row = sql.get`SELECT updated_at FROM rows WHERE id = ${Number(id)} AND kind = ${String(kind)} AND uuid = ${Number(uuid)}`
    return row && String(row.updated_at) >= String(updatedAt) ? [] : [{ table: kind, id, uuid, is_gone: !row }]
  })
  return { lost }
}
