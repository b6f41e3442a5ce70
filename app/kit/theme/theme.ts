import { shallowReactive } from 'vue'
import { painted } from '../frames.ts'
import './colors.css'
import './vant.css'
import './base.css'
import './building-blocks.css'

export const themeModes = ['system', 'light', 'dark'] as const
export type ThemeMode = (typeof themeModes)[number]

const systemDark = matchMedia('(prefers-color-scheme: dark)')
const state = shallowReactive({ mode: 'system' as ThemeMode, systemDark: systemDark.matches })

systemDark.addEventListener('change', ({ matches }) => {
  state.systemDark = matches
  colourBars()
})

export const getThemeMode = () => state.mode

/** Shows the mode; who stores the user's choice calls this as well. */
export function applyThemeMode(mode: ThemeMode) {
  state.mode = mode
  document.documentElement.dataset.theme = mode
  colourBars()
}

export const isDarkMode = () => (state.mode === 'system' ? state.systemDark : state.mode === 'dark')

export const isNotPhone = () => Math.min(innerWidth, innerHeight) >= 600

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
