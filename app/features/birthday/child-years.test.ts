import { expect, test } from 'vitest'
import { titleOf, yearsOf } from './child-years.ts'

test.each([
  ['2024-03-01', '2026-02-20', ['2024-03-01 刚出生和奶奶的合影', '2025-03-01 1岁 今年和奶奶的合影', '2026-03-01 明年和奶奶的合影']],
  ['2024-01-10', '2025-01-09', ['2024-01-10 刚出生和奶奶的合影', '2025-01-10 明年和奶奶的合影']],
  ['2024-02-29', '2026-03-01', [
    '2024-02-29 刚出生和奶奶的合影', '2025-03-01 1岁和奶奶的合影', '2026-03-01 2岁 今年和奶奶的合影', '2027-03-01 明年和奶奶的合影',
  ]],
  ['2028-05-01', '2026-12-20', ['2028-05-01 刚出生和奶奶的合影']],
])('a child of %s has on %s these years', (birth, today, expected) => {
  expect(yearsOf(birth, today).map((year) => `${year.birthday} ${titleOf(year, '奶奶')}`)).toEqual(expected)
})
