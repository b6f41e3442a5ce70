import type { DbTags } from '#app/data/tag/db-tags.ts'
import { make, type BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { TagSelectController, type TagChoice } from './tag-select-controller.ts'

/** Lets the user find, make and pick tags of the page's calendar; an empty list when he doesn't. */
export async function onShowSelectedTag(prevController: BaseController, choice: TagChoice): Promise<readonly DbTags[]> {
  const picker = make(TagSelectController, { prevController }, choice)
  const show = ({ default: view }: typeof import('./TagSelectView.vue')) => showOverlayDialog(view, { props: { picker } })
  try {
    return (await openWith(() => import('./TagSelectView.vue'), show)) ?? []
  } finally {
    picker.close()
  }
}
