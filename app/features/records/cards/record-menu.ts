import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { copyText } from '#app/kit/basics/copy-text.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { openRecord } from '../open-pages.ts'
import RecordMenu from './RecordMenu.vue'

export interface MenuEntry {
  label: string
  icon: string
  run(): unknown
  isDestructive?: boolean
  /** A line below it parts it from the next ones. */
  isLastOfGroup?: boolean
  /** Leaves the menu open. */
  isPassing?: boolean
}

export const showRecordMenu = (record: DbMenstruation, controller: BaseController, card: HTMLElement) =>
  showMenuOf(card, menuOf(record, controller))

export async function showMenuOf(card: HTMLElement, entries: MenuEntry[]) {
  const props = { entries, card }
  const entry = await showOverlayDialog(RecordMenu, { props, isBlur: true, isFill: true })
  await entry?.run()
}

const menuOf = (record: DbMenstruation, controller: BaseController): MenuEntry[] => [
  ...(record.isRetryRequest() ? [analyse(record)] : []),
  {
    label: '编辑',
    icon: 'edit',
    run: () => openRecord(record, controller, { initialEditorMode: true }),
    isLastOfGroup: true,
  },
  { label: '复制我说的话', icon: 'content_copy', run: () => copyText(record.say) },
  {
    label: '复制叶叶说的话',
    icon: 'content_paste',
    run: () => record.isGptResultEmpty() || copyText(record.analyzeResults!.context),
    isLastOfGroup: true,
  },
  { label: '删除', icon: 'delete', run: () => askAndDelete(record), isDestructive: true },
]

const analyse = (record: DbMenstruation): MenuEntry => ({
  label: '重新分析内容',
  icon: 'refresh',
  run: () => record.retryRequestGpt(),
  isLastOfGroup: true,
})

async function askAndDelete(record: DbMenstruation) {
  if (await confirm('确定删除吗？', '', { confirm: '删除', isDangerous: true })) await record.delete()
}
