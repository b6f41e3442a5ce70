import { shallowReactive } from 'vue'
import { getColor, setThemeColors } from '#app/base/colors.ts'
import { brightness } from '#app/platform/device.ts'
import { painted } from '../frames.ts'
import './colors.css'
import './vant.css'
import './base.css'
import './building-blocks.css'

const themeModes = ['system', 'light', 'dark'] as const
export type ThemeMode = (typeof themeModes)[number]

const state = shallowReactive({ mode: 'system' as ThemeMode, brightness: brightness.value })

brightness.onChange((value) => {
  state.brightness = value
  show()
})

/** Only shows the mode: keeping the user's choice is the session's work. */
export function applyThemeMode(mode: ThemeMode) {
  state.mode = mode
  show()
}

export const isDarkMode = () => (state.mode === 'system' ? state.brightness : state.mode) === 'dark'

function show() {
  document.documentElement.dataset.theme = isDarkMode() ? 'dark' : 'light'
  colourBars()
}

show()

/** One of the six pastel colours that decorate tags, cards and the busy dots. */
export const macaron = (index: number) => `var(--macaron-${index % 6})`

/** The phone draws its own bars in the colour of the page below them. */
function colourBars(colour = getComputedStyle(document.documentElement).backgroundColor) {
  for (const meta of document.querySelectorAll('meta[name=theme-color]')) meta.setAttribute('content', colour)
}

export async function enterFullScreen({ statusBarColor = 'black' } = {}) {
  await painted()
  colourBars(statusBarColor)
}

export async function exitFullScreen() {
  await painted()
  colourBars()
}

/** Gives the light theme the colours of a named scheme; the dark one stays as it is. */
export async function applyLightScheme(name: string | undefined) {
  if (!name) return
  const { findColorScheme } = await import('./color-schemes.ts')
  const scheme = findColorScheme(name)
  if (!scheme) return
  const colours = {
    primary: scheme.primary,
    'primary-text': `color-mix(in srgb, ${scheme.primary} 70%, black)`,
    'primary-container': scheme.container,
    secondary: scheme.secondary,
  }
  const rules = Object.entries(colours).map(([role, colour]) => `--${role}: ${colour}`)
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`[data-theme='light'] { ${rules.join('; ')} }`)
  document.adoptedStyleSheets.push(sheet)
}

/** The theme colours that records and server data name. */
const namedColours: Record<string, string> = {
  disabledColor: '--disabled',
  primaryColor: '--primary',
  primaryColorLight: '--primary-light',
  primaryColorDark: '--primary-dark',
  primaryContainer: '--primary',
}

setThemeColors((name) => {
  const variable = namedColours[name]
  return variable ? getColor(getComputedStyle(document.documentElement).getPropertyValue(variable).trim()) : undefined
})
