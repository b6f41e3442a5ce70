import { isLight, type Color } from '#app/base/colors.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { findColorScheme } from '#app/kit/theme/color-schemes.ts'

/** What a user chooses for a card of his own. */
export interface CardLook {
  /** The address of a picture. */
  background?: string
  /** The name of a colour scheme. */
  scheme?: string
  fontColor?: Color
}

export const lookOf = (event: DbCalendarEvent): CardLook => ({
  background: event.getBackgroundImage(),
  scheme: findColorScheme(event.getFlexScheme())?.name,
  fontColor: event.getFontColor(),
})

export function writeLook(event: DbCalendarEvent, { background, scheme, fontColor }: CardLook) {
  event.setBackgroundImage(background)
  event.setFlexScheme(scheme)
  event.setFontColor(fontColor)
}

/** The theme on whose ground the writing can be read; without one that of the phone. */
export function groundOf({ fontColor, scheme }: CardLook) {
  if (fontColor !== undefined) return isLight(fontColor) ? 'dark' : 'light'
  return scheme ? 'light' : undefined
}
