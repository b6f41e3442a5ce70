export type { TextEditorArguments } from './text-editor-arguments.ts'
