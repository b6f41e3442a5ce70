/*
 * Runs the guide's last step against a local store and checks what it writes to the main calendar
 * and to the child's membership.
 */
import { beforeEach, expect, test } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCreateAppCalendar } from '#app/data/calendar/db-calendar-user-index.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { GuideController } from './guide-controller.ts'

beforeEach(async () => {
  setLoginUserId(7)
  await openLocalStore()
  await openMirrors()
})

// Only 妈妈 changes the mother's state, which without a chosen stage becomes in_parenting. An empty
// answer changes neither.
test.each([
  ['妈妈', { relationship: '妈妈', state: 'in_parenting' }],
  ['外公', { relationship: '外公', state: 'none' }],
  ['', { relationship: '姑姑', state: 'none' }],
])('who says that he is "%s" to the baby: %o', async (relation, expected) => {
  const main = DbAppsCalendar.of({ isCanDelete: false })
  await dbCreateAppCalendar(main)
  const child = await dbCreateAppCalendar(DbAppsCalendar.of({ style: 'childrenCalendar' }))
  // An earlier relation is stored first, so that the empty answer can be seen to leave it alone.
  child.setRelationship('姑姑')
  await child.save()

  const guide = make(GuideController)
  guide.guideModel.relation = relation
  await guide.onDone()
  expect({ relationship: child.getRelationship(), state: main.getMomState().state }).toEqual(expected)
  guide.close()
})
