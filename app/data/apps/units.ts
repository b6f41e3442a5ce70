const units: Record<string, string> = {
  centimeter: '厘米',
  meter: '米',
  mater: '米',
  gram: '克',
  kilogram: '千克',
  milliliter: '毫升',
  liter: '升',
  jin: '斤',
  foot: '英尺',
  inch: '英寸',
  kilometer: '公里',
  mile: '英里',
  yard: '码',
}

/** The Chinese name of a record type's unit. Units that the catalogue names otherwise are shown as they stand. */
export function toUtr(unit: unknown): string {
  if (typeof unit !== 'string') return ''
  const name = unit.replace(/^apps_unit_/, '')
  return units[name] ?? name
}
