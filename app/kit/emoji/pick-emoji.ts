/*
 * Opens the emoji sheet and passes on what that call returns.
 */
import { showPlatformModalBottomSheet } from '../sheet/sheet.ts'
import EmojiSheet from './EmojiSheet.vue'

export const pickEmoji = () => showPlatformModalBottomSheet(EmojiSheet, { title: '选择表情' })
