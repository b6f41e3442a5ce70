/*
 * Plays the user of the style editor through a mocked `showCardStyle`, whose answer tells how the
 * editor was closed: true for the cross, undefined for just closing it. Checks what then stands on
 * the event and which photos remain. The event starts with white writing, so that a black choice
 * shows up as a change.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { showCardStyle } from '../style/show-card-style.ts'
import { CountDownStyleBaseController } from './count-down-style-base-controller.ts'

// Hoisted code runs before the imports, so a module that asks for `matchMedia` while it loads
// finds it.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
vi.mock('../style/show-card-style.ts')

let card: CountDownStyleBaseController

beforeEach(async () => {
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7, remoteId: 70 }).save()
  const member = DbCalendarUserIndex.of({ calendarUuid: 7, userId: 2 })
  await member.save()
  const event = DbCalendarEvent.of({ title: '去海边', calendarUuid: 7 })
  event.setFontColor(0xffffffff)
  await event.save()
  card = make(CountDownStyleBaseController, { arguments: { current: member } }, event)
})

/** Tries one photo after the other, and closes the editor with this answer. */
function style(isGivenUp: boolean | undefined) {
  // The controller awaits this function for as long as the editor is open, so all that happens in
  // here happens during the trial.
  vi.mocked(showCardStyle).mockImplementation(async (card) => {
    for (const name of ['first.jpg', 'second.jpg']) await card.tryPhoto(new File(['photo'], name))
    card.tryOn({ fontColor: 0xff000000 })
    expect(card.look.background).toContain('.jpg')
    return isGivenUp
  })
  return card.showEditorCard()
}

test('whoever just closes the editor keeps the look, and the photo goes to the others', async () => {
  await style(undefined)
  const photos = await dbFileInfos.where().find()
  // Two photos were tried, and only the one that was the background at the end is left. 70 is the
  // remote id of calendar 7.
  expect(photos).toMatchObject([{ fileName: 'second.jpg', calendarId: 70, sourceType: 'countdown', isSync: false }])
  expect(card.event.getBackgroundImage()).toBe(photos[0]!.getNetworkUri())
  expect(card.event.getFontColor()).toBe(0xff000000)
})

test('what somebody else chooses for the card meanwhile stands, unless it was chosen here, too', async () => {
  vi.mocked(showCardStyle).mockImplementation(async () => {
    card.tryOn({ fontColor: 0xff000000 })
    // The font colour changes on both sides, the background only on this one. So black wins over
    // this blue, while 'sea.jpg' stays.
    card.event.setFontColor(0xff0000ff)
    card.event.setBackgroundImage('sea.jpg')
    await card.event.save()
    return undefined
  })
  await card.showEditorCard()
  expect([card.event.getBackgroundImage(), card.event.getFontColor()]).toEqual(['sea.jpg', 0xff000000])
})

test('the cross leaves the card as it was, and no photo behind', async () => {
  const before = card.event.attribute
  await style(true)
  expect([card.event.attribute, card.look.fontColor]).toEqual([before, 0xffffffff])
  expect(await dbFileInfos.where().count()).toBe(0)
})
