import type { EnumOf } from '#app/base/enums.ts'

export const DbAppsUnit = {
  centimeter: 'centimeter',
  mater: 'mater',
  gram: 'gram',
  kilogram: 'kilogram',
  milliliter: 'milliliter',
  liter: 'liter',
  jin: 'jin',
  foot: 'foot',
  inch: 'inch',
  kilometer: 'kilometer',
  mile: 'mile',
  yard: 'yard',
} as const
export type DbAppsUnit = EnumOf<typeof DbAppsUnit>

const units: Record<DbAppsUnit, [name: string, sign: string]> = {
  centimeter: ['厘米', 'cm'],
  mater: ['米', 'm'],
  gram: ['克', 'g'],
  kilogram: ['千克', 'kg'],
  milliliter: ['毫升', 'ml'],
  liter: ['升', 'L'],
  jin: ['斤', 'G'],
  foot: ['英尺', 'ft'],
  inch: ['英寸', 'in'],
  kilometer: ['公里', 'km'],
  mile: ['英里', 'mi'],
  yard: ['码', 'yd'],
}

const namesOf: Record<string, string> = {
  ...Object.fromEntries(Object.entries(units).map(([unit, [name]]) => [unit, name])),
  meter: '米',
}

/** The Chinese name of a record type's unit. Units that the catalogue names otherwise are shown as they stand. */
export function toUtr(unit: unknown): string {
  if (typeof unit !== 'string') return ''
  const name = unit.replace(/^apps_unit_/, '')
  return namesOf[name] ?? name
}

/** The unit's international sign, for where there is little room. */
export const signOf = (unit: DbAppsUnit) => units[unit][1]
