/*
 * Applies the session's theme mode at once and again whenever it changes. The light scheme is
 * applied a single time, from the preferences.
 */
import { watch } from 'vue'
import { eventBus } from '#app/base/events.ts'
import { EventTheme } from '#app/data/app-events/event-theme.ts'
import { applyLightScheme, applyThemeMode } from '#app/kit/theme/theme.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { preferences } from '#app/platform/preferences.ts'

/** The app looks as the user has chosen, from now on. */
export function followTheme() {
  const session = UserSession.instance
  applyThemeMode(session.themeMode)
  watch(
    () => session.themeMode,
    (mode) => {
      applyThemeMode(mode)
      // Fired after the mode is applied, so that listeners already find the new look.
      eventBus.fire(new EventTheme())
    },
  )
  return applyLightScheme(preferences.text('theme_color_light'))
}
