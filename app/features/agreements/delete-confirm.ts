import { confirm } from '#app/kit/dialog/dialog.ts'

/** For whatever can't be brought back. */
export const showDeleteConfirmDialog = () =>
  confirm('确认删除', '确定要删除这条内容吗？删除后将无法恢复。', { confirm: '删除', isDangerous: true })
