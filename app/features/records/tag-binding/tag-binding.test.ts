/*
 * Tests the tag sheet's controller with a fake `NDEFReader` in place of the browser's. A reader
 * joins a shared set when it scans and leaves when its signal aborts, so the set shows which scans
 * are running. Tests save their records, open a sheet on one, hold a tag to the running reader,
 * and watch the status text or the spied close call.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCreateAppCalendar } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { BindTagController } from './bind-tag-controller.ts'

const readers = new Set<Reader>()
/**
 * The error name that scans fail with while it is set; cleared before each test.
 */
let fault: string | undefined

class Reader extends EventTarget {
  async scan({ signal }: { signal: AbortSignal }) {
    // Thrown before the reader joins the set, so a failed scan leaves nothing behind in it.
    if (fault) throw new DOMException('', fault)
    readers.add(this)
    signal.addEventListener('abort', () => readers.delete(this))
  }

  read(serialNumber: string) {
    // Has the shape of a Web NFC reading event: a serial number, and a message that here holds no
    // records.
    this.dispatchEvent(Object.assign(new Event('reading'), { serialNumber, message: { records: [] } }))
  }
}

beforeEach(async () => {
  fault = undefined
  vi.stubGlobal('NDEFReader', Reader)
  await openLocalStore()
  await openMirrors()
  // Calendar 7 is where `recordWith` puts a record unless the case names another.
  await dbCreateAppCalendar(DbAppsCalendar.of({ uuid: 7 }))
})
afterEach(() => vi.unstubAllGlobals())

async function recordWith(tagId?: string, values: Partial<DbMenstruation> = {}) {
  const record = DbMenstruation.of({ calendarUuid: 7, ...values })
  if (tagId) record.bindTag(tagId)
  await record.save()
  return record
}

function openSheet(record: DbMenstruation) {
  const close = vi.fn()
  const routeEntry = { name: '', props: {}, close, guard: () => () => {} }
  return { close, sheet: make(BindTagController, { routeEntry, arguments: { argv: record } }) }
}

/**
 * While no scan runs, index 0 is undefined and the call throws, which makes `waitFor` try again
 * until a reader is there.
 */
const hold = (tagId: string) => vi.waitFor(() => [...readers][0]!.read(tagId))

test("a tag that leads elsewhere is refused, and the next one taken; then the phone's reader rests", async () => {
  const record = await recordWith('04:01')
  await recordWith('https://shop.test/1')
  const { sheet, close } = openSheet(record)
  await hold('https://shop.test/1')
  await vi.waitFor(() => expect(sheet.statusText).toBe('标签已被使用，请使用其他标签'))
  // The refusal is shown by the scan that follows, and the refused reader has left the set by
  // then, so this tag meets the new one.
  await hold('04:02')
  await vi.waitFor(() => expect(close).toHaveBeenCalledExactlyOnceWith('04:02'))
  sheet.close()
  expect(readers.size).toBe(0)
})

test.each([
  ['of a deleted record', { isDelete: true }, '04:01'],
  ['of another account on this phone', { calendarUuid: 8 }, '04:01'],
  ['that a newer one has replaced', {}, '04:02'],
])('the tag %s is free', async (_, values, next) => {
  const other = await recordWith('04:01', values)
  // The first two cases bind the same tag again; only in the third does "04:02" take the place of
  // "04:01".
  other.bindTag(next)
  await other.save()
  const { sheet, close } = openSheet(await recordWith())
  await hold('04:01')
  await vi.waitFor(() => expect(close).toHaveBeenCalledWith('04:01'))
  sheet.close()
})

test.each([
  ['NotSupportedError', '你的设备不支持NFC功能', false],
  ['NotReadableError', '扫描出错: 请在手机设置中打开NFC', true],
])('the sheet says what keeps the phone from reading: %s', async (name, text, isNfcAvailable) => {
  fault = name
  const { sheet } = openSheet(await recordWith())
  await vi.waitFor(() => expect(sheet).toMatchObject({ statusText: text, isNfcAvailable, isScanning: false }))
  sheet.close()
})
