export { showEditorTagView } from './keywords/show-editor-tag-view.ts'
export type { TopicEditing } from './create/topic-create-controller.ts'
