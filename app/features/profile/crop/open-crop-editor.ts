import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { ProfileCoverController } from './profile-cover-controller.ts'
import type { UploadConfig } from './upload-config.ts'

const cropEditor = definePage({
  name: 'profile-cover',
  controller: ProfileCoverController,
  view: () => import('./ProfileCoverView.vue'),
})

/**
 * Lets the user turn and crop the picture `config.file`. Answers with the new picture's record, which is stored and on
 * its way to the server, or with nothing when he goes back.
 */
export const openCropEditor = (config: UploadConfig, prevController: BaseController) =>
  push(cropEditor, { prevController, argv: config })
