import type { EnumOf } from '#app/base/enums.ts'

export const VoiceInputMode = { keyboard: 'keyboard', record: 'record' } as const
export type VoiceInputMode = EnumOf<typeof VoiceInputMode>
