/*
 * Fills a running server step by step: family, tags, plans and periods first, then a year of
 * records with their files, and the strangers last. One seeded Chance and one id counter serve the
 * steps, so their order decides which draws and ids a row gets. makeTags() must come before
 * whatever asks tagNamed(), and files.upload() after whatever queues files.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { fillAlbum } from './album.ts'
import { Chance } from './chance.ts'
import { tellStrangers } from './community.ts'
import { tellPeriods } from './days-log.ts'
import { gatherFamily, type Person, type ReadCode } from './family.ts'
import { Files } from './files.ts'
import { startIds } from './ids.ts'
import { tellPlans } from './plans.ts'
import type { Teller } from './records.ts'
import { fetchThemes, makeTags } from './tags.ts'
import { tellYear } from './year.ts'

interface Wishes {
  /** Of the running server, such as "http://localhost:8080". */
  address: string
  readCode: ReadCode
  count: number
  seed: number
}

const batchSize = 500

/** Beyond the blocks of any family's records. */
const strangersBlock = 30_000_000

/** Gives the server a family with a year of records. Another run with the same wishes adds nothing. */
export async function fillServer({ address, readCode, count, seed }: Wishes) {
  startIds(seed)
  const family = await gatherFamily(address, readCode)
  const { mother, father } = family
  const chance = new Chance(seed)
  const files = new Files(address, chance)
  const teller: Teller = { chance, files, family, themes: await fetchThemes(mother) }

  await upload(
    mother,
    'DbTags',
    makeTags(family).map((tag) => tag.toJson()),
  )
  await upload(mother, 'DbCalendarEvent', tellPlans(teller))
  await upload(mother, 'DbMenstruationCalendar', tellPeriods(teller))

  // The block depends on count: seed 1 with 2500 records gives block 2,500,001, so a run of
  // another size gets other ids.
  startIds(seed + count * 1000)
  const records = tellYear(teller, count)
  await upload(mother, 'DbTags', fillAlbum(teller).map((tag) => tag.toJson()))
  const fileCount = await files.upload()
  // Each parent's client sends only what that parent wrote; a record by anybody else would be left
  // out.
  await Promise.all([mother, father].map((author) => sendRecords(author, records)))
  startIds(strangersBlock + seed)
  await tellStrangers(address, readCode, mother)
  return { records: records.length, files: fileCount }
}

async function sendRecords(author: Person, records: DbMenstruation[]) {
  const own = records.filter(({ userId }) => userId === author.userId)
  // 1,200 records go as 500, 500 and 200, one request after the other; an empty list sends
  // nothing.
  for (let start = 0; start < own.length; start += batchSize) {
    const batch = own.slice(start, start + batchSize)
    await upload(
      author,
      'DbMenstruation',
      batch.map((record) => record.toJson()),
    )
  }
}

async function upload({ client }: Person, table: string, rows: object[]) {
  const answer = await client.upload({ [table]: rows })
  // Only the first refused row is reported, and the throw ends the run with the earlier uploads
  // already made.
  const refused = answer[table]!.find(({ error }) => error)
  if (refused) throw new Error(`The server refused a row of ${table}: ${refused.error}`)
}
