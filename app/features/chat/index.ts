/** A message of a conversation, also while it is being written. */
export { default as ChatBubble } from './ChatBubble.vue'
