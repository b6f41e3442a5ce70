export type { PromptChat } from './chat/chat-controller.ts'
