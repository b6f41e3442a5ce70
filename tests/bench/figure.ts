/** Something measured, smaller being better. With a baseline from the same run the goal bounds their ratio. */
export interface Figure {
  name: string
  unit: string
  value: number
  baseline?: number
  goal: number
}

/** Milliseconds: three frames of a sixtieth of a second each may seem to take 50.1. */
const clockError = 0.2

/** One line: figure, baseline and ratio where there is one, goal, and whether it is met. */
export function describeFigure({ name, unit, value, baseline, goal }: Figure) {
  const result = baseline === undefined ? value : value / baseline
  const isMet = result <= goal + (unit === 'ms' && baseline === undefined ? clockError : 0)
  const against = baseline === undefined ? '' : ` against ${round(baseline)} ${unit} = ${round(result)} ×`
  const bound = `${goal} ${baseline === undefined ? unit : '×'}`
  return `${isMet ? 'met   ' : 'MISSED'} ${name}: ${round(value)} ${unit}${against} (goal ${bound})`
}

const round = (value: number) => Number(value.toPrecision(3))

export const median = (values: readonly number[]) => values.toSorted((one, other) => one - other)[values.length >> 1]!
