import { followMemberInUse } from './calendar-in-use.ts'
import { followChosenChild } from './chosen-child.ts'
import { followDefaultData } from './default-data.ts'

export function start() {
  followChosenChild()
  followMemberInUse()
  followDefaultData()
}
