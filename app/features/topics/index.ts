export type { TopicEditing } from './create/topic-create-controller.ts'
