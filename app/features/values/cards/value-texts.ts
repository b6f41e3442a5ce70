import type { SharedValueModel } from '#app/data/menstruation/values/shared-value-model.ts'

export const valueText = (value: SharedValueModel) => [value.getValue(), value.getUnit()].filter(Boolean).join(' ')

/** Several values in one line; there is nothing to say of those that are missing. */
export const valuesText = (...values: (SharedValueModel | undefined)[]) =>
  values.flatMap((value) => (value ? valueText(value) : [])).filter(Boolean).join(', ')
