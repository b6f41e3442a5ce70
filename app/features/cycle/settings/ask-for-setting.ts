/*
 * Asks for a new value of one setting, with the date picker for dates and a list of choices for
 * the other types.
 */
import { toInteger, toList, toText } from '#app/base/json.ts'
import { SettingType } from '#app/data/apps/apps-form.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { showChoicePicker, showPlatformDatePicker } from '#app/kit/pickers/pickers.ts'

/** Answers with what was chosen, or with nothing. */
export async function askForSetting({ name, forms }: DbApps, value: unknown) {
  if (forms.type === SettingType.date) return showPlatformDatePicker(toText(value), { title: name })
  const options = forms.type === SettingType.days ? daysOf(forms.values) : toList<unknown>(forms.values.options)
  // A value that isn't among the options gives -1, and the picker then starts at the first one.
  const index = options.indexOf(value ?? forms.values.default)
  const chosen = await showChoicePicker(name, options.map((option) => forms.displayValue(option)), Math.max(index, 0))
  return chosen === undefined ? undefined : options[chosen]
}

function daysOf({ min, max }: { min?: unknown; max?: unknown }): unknown[] {
  const least = Math.max(toInteger(min) ?? 1, 1)
  // Both ends count: min 20 and max 45 make 45 - 20 + 1 = 26 options.
  return Array.from({ length: (toInteger(max) ?? 99) - least + 1 }, (_, index) => least + index)
}
