/*
 * Reopens the welcome guide at start while an unfinished talk is kept.
 */
import { unfinishedTalk } from './unfinished-talk.ts'
import { openWelcomeGuide } from './welcome-guide-page.ts'

export const start = () => unfinishedTalk() && openWelcomeGuide()
