/*
 * Sets up the two parents with their accounts and the two calendars they share. Each parent is
 * logged in first, because the memberships need the user ids from the server. A calendar is then
 * created by the mother and joined by the father with an invitation built from the server's
 * answer. The resulting Family tells the other parts of the demo who writes and where.
 */
import { writeJson, type JsonMap } from '#app/base/json.ts'
import { add } from '#app/base/time.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendar, DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { paths } from '#protocol/names.ts'
import { Client } from '#server/testing/client.ts'
import { at } from './days.ts'
import { newId } from './ids.ts'

/** Somebody with an account. */
export interface Member {
  client: Client
  userId: number
  /** The calendar that nobody else sees. */
  home: Place
}

export interface Person extends Member {
  name: string
  /** How husband and wife call each other. */
  shortName: string
  phone: string
  relationship: string
}

/**
 * Records refer to a calendar by both id and uuid, so the two must come from the same one.
 */
export interface Place {
  id: number
  uuid: number
}

export interface Family {
  mother: Person
  father: Person
  baby: Place
  couple: Place
  /** The baby's age today. */
  babyDays: number
}

export const people = {
  mother: {
    name: '林知夏',
    shortName: '知夏',
    phone: '13800138001',
    relationship: '妈妈',
    avatar: 'avatar_00003',
  },
  father: {
    name: '陈屿',
    shortName: '陈屿',
    phone: '13800138002',
    relationship: '爸爸',
    avatar: 'avatar_00008',
  },
}

/**
 * About 14 months. The birthday and the creation of both calendars lie this many days back, and
 * the growth table reaches 427 days.
 */
const babyDays = 430

/** Finds the code that the server has just "sent". */
export type ReadCode = (phone: string) => string

export async function gatherFamily(address: string, readCode: ReadCode): Promise<Family> {
  const mother = await logIn(address, readCode, people.mother)
  const father = await logIn(address, readCode, people.father)
  const baby = await shareCalendar(mother, father, babyCalendar())
  const couple = await shareCalendar(mother, father, coupleCalendar())
  return { mother, father, baby, couple, babyDays }
}

/**
 * Whatever else the person carries is kept in the result, so strangers come back with their own
 * fields too.
 */
export async function logIn<T extends { name: string; phone: string; avatar: string }>(
  address: string,
  readCode: ReadCode,
  person: T,
): Promise<T & Member> {
  const client = await Client.open(address, `demo-${person.phone}`)
  // The code is passed as a function, so that it is looked up when the client asks for it and not
  // before it has been sent.
  const { app_user_info, default_calendar } = await client.logIn(person.phone, () => readCode(person.phone))
  const avatar = `${address}/mstatic/avatar/${person.avatar}.png`
  // Runs at every login and sets name and avatar again.
  await client.call(paths.changeProfile, { user_name: person.name, avatar })
  return { ...person, client, userId: app_user_info.user_id, home: default_calendar.calendar }
}

async function shareCalendar(owner: Person, guest: Person, calendar: DbAppsCalendar): Promise<Place> {
  // The calendar and the membership travel as JSON text inside the request.
  const created = await owner.client.call(paths.calendarCreate, {
    calendar: writeJson(calendar.toJson()),
    apps_user: JSON.stringify(membershipOf(owner)),
  })
  // Both halves come from the answer, as the id is given by the server.
  const invitation = `${created.calendar.id}-${created.calendar.invite_code}`
  const joined = await guest.client.call(paths.calendarJoin, { invite_code: invitation })
  // The server's clock may be ahead of this one.
  const updated_at = add(joined.updated_at, { seconds: 1 })
  // Changes the row that joining created, adding the relationship. membershipOf brings a fresh
  // uuid, so the joined one is put back after it; otherwise this would be a second membership.
  await guest.client.upload({
    DbCalendarUserIndex: [{ ...joined, ...membershipOf(guest), uuid: joined.uuid, updated_at }],
  })
  return created.calendar
}

const membershipOf = ({ relationship, userId }: Person): JsonMap => ({
  uuid: newId(),
  user_id: userId,
  is_shared: true,
  settingds: JSON.stringify({ relationship }),
})

/**
 * The given values come last and replace the defaults, as createdAt does for the couple's
 * calendar.
 */
const newCalendar = (values: Partial<DbAppsCalendar>) =>
  DbAppsCalendar.of({
    uuid: newId(),
    isShared: true,
    sharedCount: 2,
    createdAt: at(babyDays, 600),
    updatedAt: at(1, 600),
    ...values,
  })

function babyCalendar() {
  const { childrenCalendar: style } = DbAppsCalendarStyle
  const calendar = newCalendar({ style, roleName: '团团', inviteCode: '5201', avatar: 'assets/svg/baby.svg' })
  // 9:26 in the morning, 34 minutes before the calendar is created at 10:00.
  const babyBirthday = at(babyDays, 9 * 60 + 26)
  calendar.updateBabyCard(
    AppsCalendarBabyCard.of({
      babyName: '团团',
      babyBirthday,
      babySex: '女',
      babyCard: true,
      bloodType: 'A型',
    }),
  )
  return calendar
}

function coupleCalendar() {
  const { spouseCalendar: style } = DbAppsCalendarStyle
  // Ten minutes after the baby's calendar, which keeps the two apart in time.
  const createdAt = at(babyDays, 610)
  const calendar = newCalendar({ style, roleName: '我们的小家', inviteCode: '1314', avatar: '985247', createdAt })
  calendar.setAttr('homeDisplay', [58, 21])
  return calendar
}
