/*
 * Converts a value to its shared form, writing seconds as a duration text and leaving other
 * amounts as numbers with their unit.
 */
import type { SharedValue } from '../findings.ts'
import type { Value } from './names.ts'

export type Money = Omit<Value, 'unit'> & { unit: '元' }

export const toSharedValue = ({ name, unit, amount }: Value | Money): SharedValue =>
  unit === 's'
    ? { name, unit: '', val_type: 'qn_duration', val: durationText(amount) }
    : { name, unit, val_type: 'num', val: amount }

/**
 * 5400 gives 0y0m0d1h30min0s. Days are not carried, so 90000 seconds read as 25h.
 */
const durationText = (seconds: number) =>
  `0y0m0d${Math.floor(seconds / 3600)}h${Math.floor((seconds % 3600) / 60)}min${Math.round(seconds % 60)}s`
