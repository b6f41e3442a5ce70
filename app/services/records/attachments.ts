import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

export async function uploadAttachments(_record: DbMenstruation) {
  return true
}
