/** A message of a conversation, also while it is being written. */
export { default as ChatBubble } from './conversation/ChatBubble.vue'
export { showGptTips } from './first-notice.ts'
export { default as SessionIcon } from './SessionIcon.vue'
export type { LiveChatArguments } from './conversation/live-chat-arguments.ts'
