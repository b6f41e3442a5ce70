import { watchEffect } from 'vue'
import { applyLightScheme, applyThemeMode } from '#app/kit/theme/theme.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { preferences } from '#app/platform/preferences.ts'

/** The app looks as the user has chosen, from now on. */
export function followTheme() {
  watchEffect(() => applyThemeMode(UserSession.instance.themeMode))
  return applyLightScheme(preferences.text('theme_color_light'))
}
