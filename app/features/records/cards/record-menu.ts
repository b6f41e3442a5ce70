/*
 * Builds the menu of a record's card and runs what is chosen there. Entries act on the record
 * directly, except editing, which opens its page with the editor ready.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { copyText } from '#app/kit/basics/copy-text.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { showCardMenu, type MenuEntry } from '#app/kit/menu/card-menu.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { openRecord } from '../open-pages.ts'

export const showRecordMenu = (record: DbMenstruation, controller: BaseController, card: HTMLElement) =>
  showCardMenu(card, menuOf(record, controller))

/**
 * Analysing again stands first, and only for a record that allows a retry.
 */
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
    // Without a result nothing is copied; this check is also what lets the next part rely on
    // `analyzeResults` being there.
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
  // A refused question leaves the record alone.
  if (await confirm('确定删除吗？', '', { confirm: '删除', isDangerous: true })) await tryToStore(() => record.delete())
}
