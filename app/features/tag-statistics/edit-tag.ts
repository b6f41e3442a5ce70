import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'

/** Opens the editor of topics and tags, which answers with what was saved; without a tag one is made. */
export function editTag(prevController: BaseController, tag?: DbTags) {
  const isTopic = tag?.isUserTheme() || tag?.isDefaultTheme()
  const tagType = isTopic ? DbTagType.userTheme : DbTagType.userTags
  return toNamed('/home/dusk-leaf-notes/topic-create', { prevController, argv: { tag, tagType } })
}
