import type { DbTags } from '#app/data/tag/db-tags.ts'
import { make, type BaseController } from '#app/kit/controller.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { TagSelectController, type TagChoice } from './tag-select-controller.ts'

/** Lets the user find, make and pick tags of the page's calendar; an empty list when he doesn't. */
export async function onShowSelectedTag(prevController: BaseController, choice: TagChoice): Promise<readonly DbTags[]> {
  const { default: TagSelectView } = await import('./TagSelectView.vue')
  const picker = make(TagSelectController, { prevController }, choice)
  try {
    return (await showOverlayDialog(TagSelectView, { props: { picker } })) ?? []
  } finally {
    picker.close()
  }
}
