/*
 * Checks the catalogue file against its source and against the app that reads it. The entries are
 * read once, then saved to the local store, from which getApp and getAppFormName look them up. The
 * tests cover dating, loss-free reading, icons, the names and ids the app relies on, and the line
 * a filled-in form shows.
 */
import { beforeAll, expect, test } from 'vitest'
import { toMap } from '#app/base/json.ts'
import { readIcon } from '#app/base/icon-text.ts'
import { DbApps, getApp, getAppFormName } from '#app/data/apps/db-apps.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { assetAt } from '#app/kit/assets.ts'
import { glyphOf } from '#app/kit/icons/code-points.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { readEntries, renew } from './file.ts'

const entries = readEntries()

// The store and the mirrors are opened before the rows are saved, and the lookups below need all
// three steps done.
beforeAll(async () => {
  await openLocalStore()
  await openMirrors()
  await saveAll(DbApps.fromJsonArray(entries))
})

test('the file says what its source says, and a changed entry is dated anew', () => {
  // Any difference from the source would come back dated "new", so equality means that the file is
  // up to date.
  expect(renew(entries, 'new'), 'run `node scripts/run.js scripts/catalogue/main.ts`').toEqual(entries)
  const [first, ...others] = entries
  // The known entry has another name than the source: the source's name wins, and only the time
  // differs from the file.
  expect(renew([{ ...first!, name: '旧名' }, ...others], 'new')[0]).toEqual({ ...first, updated_at: 'new' })
})

test('the app reads each entry without loss, knows the types below it and can draw its icon', () => {
  // Form names must be unique, because entries are also looked up by them.
  expect(new Set(entries.map(({ form_name }) => form_name)).size).toBe(entries.length)
  for (const entry of entries) {
    const app = getApp(entry.id)!
    expect(app.toJson()).toEqual(entry)
    expect(app.getSubApps().map(({ id }) => id)).toEqual(entry.children)
    expect(app.getIconColor()).toBeDefined()
    const icon = readIcon(app.getIcon()!)
    // An icon is either an asset that must exist or a glyph, whose code point is stored as a
    // number in text.
    if (icon.kind === 'asset') expect(assetAt(icon.source)).toBeDefined()
    else
      expect(icon.kind === 'glyph' && glyphOf(icon.codePoint)).toBe(
        String.fromCodePoint(Number(app.getIcon())),
      )
  }
})

test('whatever the app looks up is there, and the timeline keeps what it shows', () => {
  const ids = [58, 21, 63, 67, 68, 70, 71, 72]
  expect(getAppFormName('baby_home')!.children).toEqual(expect.arrayContaining(ids))
  // All these names must stand below type 90, except those that start with "voice_record", which
  // must not.
  for (const formName of [
    ...Object.values(DbAppsFormName),
    ...[
      'height',
      'weight',
      'sleep',
      'baby_event',
      'baby_sleep',
      'baby_swim',
      'baby_play',
      'baby_bath',
      'baby_bottle',
    ],
    ...['baby_breast_feeding', 'menstruation', 'menstruation_remind', 'make_love', 'record_blood_sugar'],
    ...['calendar_journal', 'calendar_notes', 'calendar_task', 'countdown_days', 'shared_quantity'],
  ])
    expect(
      getApp(90)!
        .getSubApps()
        .map((app) => app.formName)
        .includes(formName),
      formName,
    ).toBe(!formName.startsWith('voice_record'))
  expect(getApp(85)!.formName).toBe('voice_record')
  expect(getAppFormName('menstruation_settings')!.isCate).toBe(1)
})

test.each([
  ['weight', { weight: '8.6', time: '08:00' }, '8.6千克'],
  ['record_blood_sugar', { blood_sugar: '5.4', measured_when: '空腹', time: '07:10' }, '5.4mmol/L'],
  ['baby_diaper', { diaper: '便便', stool: '黄色糊状', time: '09:30' }, '便便'],
  ['baby_bottle', { category: '配方奶', sub_weight: '120', time: '03:15' }, '配方奶 120 毫升'],
])('an entry of the form "%s" reads %j as %s', (form_name, values, line) => {
  const fields = toMap(getAppFormName(form_name)!.getAttr('record_form'))!.form_list as {
    from_identify: string
  }[]
  // The keys of the sample values must match the form's fields in the same order, so a renamed,
  // added or moved field fails here.
  expect(fields.map((field) => field.from_identify)).toEqual(Object.keys(values))
  const record = new DbMenstruation()
  record.fromJson({ uuid: 1, form_name, content: JSON.stringify(values) })
  // Only the first line is compared; the time, for one, isn't part of it.
  expect(record.getFormContext().getLines()[0]!.text).toBe(line)
})
