import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'

/** A page with pictures and a look of its own: a stored record to be written anew, or a new one. Answers when it is closed. */
export async function openEditorPage(record: DbMenstruation | undefined, prevController: BaseController): Promise<void> {
  await openWith(() => import('./publish-record-image-page.ts'), ({ openPage }) => openPage(record, prevController))
}
