/*
 * Checks how a catalogue entry is read from JSON, written back and linked to its children, and how
 * units are shown. The entry below is the common base that the tests vary.
 */
import { expect, test } from 'vitest'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { DbApps, getApp } from './db-apps.ts'
import { signOf, toUtr } from './units.ts'

const entry = { id: 5, name: '身高', form_name: 'height', sort: 0, is_cate: 0 }

// When the text is "category" or missing, is_cate decides: 1 gives category, 12 tabBar, 0 and 3
// none. None is written back as "category".
test.each([
  [{ is_cate: 12 }, 'tabBar', 'tabBar'],
  [{ is_cate: 12, category: 'status' }, 'status', 'status'],
  [{ is_cate: 0, category: 'category' }, 'none', 'category'],
  [{ is_cate: 1, category: 'category' }, 'category', 'category'],
  [{ is_cate: 3 }, 'none', 'category'],
])('%j is of the kind %s', (json, category, written) => {
  const app = DbApps.fromJson({ ...entry, ...json })
  expect([app.category, app.toJson().category]).toEqual([category, written])
})

test('an entry knows its stored children, in their order', async () => {
  // The stores are opened before anything is saved or looked up.
  await openLocalStore()
  await openMirrors()
  await DbApps.fromJson({ ...entry, id: 1, children: '[6,7,5]' }).save()
  for (const id of [5, 6]) await DbApps.fromJson({ ...entry, id }).save()
  // Child 7 was never saved and is left out; the others follow the children list, not their ids.
  expect(getApp(1)!.getSubApps().map(({ id }) => id)).toEqual([6, 5])
  expect(() => DbApps.fromJson({ ...entry, form_name: undefined })).toThrow('form_name')
})

// A unit without a translation is shown as it came, and a missing one as empty text.
test.each([['kilogram', '千克'], ['apps_unit_gram', '克'], ['mater', '米'], ['次', '次'], [undefined, '']])(
  'the unit %s is shown as %s',
  (unit, text) => expect(toUtr(unit)).toBe(text),
)

test('a unit has a short sign, too', () => expect([signOf('kilogram'), signOf('jin')]).toEqual(['kg', 'G']))
