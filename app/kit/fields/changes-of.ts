import { isSame } from '#app/store/merge.ts'

/** The entered values that differ from those of before. */
export const changesOf = <T extends object>(values: T, before: T): Partial<T> =>
  Object.fromEntries(Object.entries(values).filter(([name, value]) => !isSame(value, before[name as keyof T]))) as Partial<T>
