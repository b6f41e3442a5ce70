/** Something measured, smaller being better. With a baseline from the same run the goal bounds their ratio. */
export interface Figure {
  name: string
  unit: string
  value: number
  baseline?: number
  goal: number
}

/** One line: figure, baseline and ratio where there is one, goal, and whether it is met. */
export function describeFigure({ name, unit, value, baseline, goal }: Figure) {
  const result = baseline === undefined ? value : value / baseline
  const against = baseline === undefined ? '' : ` against ${round(baseline)} ${unit} = ${round(result)} ×`
  const bound = `${goal} ${baseline === undefined ? unit : '×'}`
  return `${result <= goal ? 'met   ' : 'MISSED'} ${name}: ${round(value)} ${unit}${against} (goal ${bound})`
}

const round = (value: number) => Number(value.toPrecision(3))
