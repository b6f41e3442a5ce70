import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'

/** A page with pictures and a look of its own: a stored record to be written anew, or a new one. Answers when it is closed. */
export async function openEditorPage(record: DbMenstruation | undefined, prevController: BaseController): Promise<void> {
  const { openPage } = await import('./publish-record-image-page.ts')
  await openPage(record, prevController)
}
