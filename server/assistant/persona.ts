/*
 * Describes the one assistant to phones, with picture addresses on the origin that was called.
 */
import { refuseUnless } from '../refusal.ts'
import type { Call } from '../server.ts'

/** The only one there is. */
export const personaId = 1

export const persona = (origin: string) => ({
  id: personaId,
  name: '叶叶',
  opening_line: '嗨，宝贝！最近有什么新鲜事吗？',
  avatar: `${origin}/mstatic/duskleaf.aiprofile/duskleaf.webp`,
  background: `${origin}/mstatic/duskleaf.aiprofile/duskleaf_background.png`,
  is_fixed: true,
})

export function getPersona({ params, origin }: Call) {
  // The id is converted before comparing, so "1" fits; a missing one becomes NaN and is refused.
  refuseUnless(Number(params.bot_profile_id) === personaId, '没有找到这个助手')
  return { DbBotProfile: persona(origin) }
}
