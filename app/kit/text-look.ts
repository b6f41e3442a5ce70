import { computed, watchEffect } from 'vue'
import type { VoiceContextAttribute } from '#app/data/menstruation/voice-context-attribute.ts'
import { showFont } from '#app/services/fonts/fonts.ts'

/** The style of a record's text. Its font is fetched if need be; meanwhile the text stands in the app's own. */
export function useTextLook(read: () => VoiceContextAttribute | undefined) {
  watchEffect(() => {
    const code = read()?.fontName
    if (code) showFont(code)
  })
  return computed(() => read()?.toTextStyle())
}
