/*
 * Puts a page with the given screenshots on the navigation stack. The list travels as argv to the
 * controller, which groups it into events whenever the view asks for them.
 */
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { AutoScreenshotListViewController } from './auto-screenshot-list-view-controller.ts'

const screenshotPage = definePage({
  name: 'screenshots',
  controller: AutoScreenshotListViewController,
  view: () => import('./AutoScreenshotListView.vue'),
})

export const openAutoScreenshotView = (prevController: BaseController, screenshots: readonly DbFileInfo[]) =>
  push(screenshotPage, { prevController, argv: screenshots })
