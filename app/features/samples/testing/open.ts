import { painted } from '#app/kit/frames.ts'
import { replaceAll, setRoutes } from '#app/kit/navigation/routes.ts'
import { openApp } from '#app/kit/testing/open-app.ts'
import { applyThemeMode, type ThemeMode } from '#app/kit/theme/theme.ts'
import { pages } from '../routes.ts'
import { openSample } from '../samples.ts'

/** Opens the page of samples without the app around it, or one sample on it when the last one has left. */
export async function open(name?: string, theme: ThemeMode = 'light') {
  if (!document.querySelector('#app')) start()
  applyThemeMode(theme)
  replaceAll('/samples')
  while (document.querySelectorAll('.page').length > 1) await painted()
  if (name) void openSample(name)
}

function start() {
  setRoutes({ '/samples': { page: pages['/samples'], motion: 'none' } }, () => '/samples')
  openApp()
}
