import { followChosenChild } from './chosen-child.ts'
import { followDefaultData } from './default-data.ts'

export function start() {
  followChosenChild()
  followDefaultData()
}
