/*
 * Gives the tellers their common ground: the bundle they pass around, the blank record and the
 * choice between the parents. newRecord() sets id, calendar, author and times, and its callers add
 * the content.
 */
import { writeJson, type JsonMap } from '#app/base/json.ts'
import type { WallTime } from '#app/base/time.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import type { Chance } from './chance.ts'
import type { Family, Person, Place } from './family.ts'
import type { Files } from './files.ts'
import { newId } from './ids.ts'

/** What every kind of record is made with. */
export interface Teller {
  chance: Chance
  files: Files
  family: Family
  /** By name. */
  themes: Map<string, DbTags>
}

export interface Entry {
  place: Place
  author: Person
  time: WallTime
  formName: string
}

/**
 * Takes one id from the running block, so the order in which records are made decides their ids.
 */
export function newRecord({ place, author, time, formName }: Entry): DbMenstruation {
  return DbMenstruation.of({
    uuid: newId(),
    calendarId: place.id,
    calendarUuid: place.uuid,
    userId: author.userId,
    formName,
    date: time,
    createdAt: time,
    updatedAt: time,
  })
}

/** What was entered into the form of its type, at once. */
export function entered(entry: Entry, values: JsonMap) {
  const record = newRecord(entry)
  record.mergeDataString(values)
  // Characters 11 to 15 of the wall time are hour and minute, such as 07:20.
  record.lastTimeString = writeJson({ [entry.formName]: entry.time.slice(11, 16) })
  return record
}

/**
 * Draws anew on each call, so keep the result where the same author is needed twice.
 */
export const parentOf = ({ chance, family }: Teller) => (chance.is(0.65) ? family.mother : family.father)

/**
 * Compares by identity: whoever is not the family's own mother object gets her short name.
 */
export const partnerOf = ({ family: { mother, father } }: Teller, author: Person) =>
  author === mother ? father.shortName : mother.shortName
