import type { Version } from './code/contents.ts'
import type { Phone } from './phone.ts'

/** Each living record that the server may read has its one entry in the account book, and no other has any. */
export async function judgeAccountBook(phones: Phone[]): Promise<string[]> {
  const faults = await Promise.all(
    phones.map(async ({ name, page }) => {
      const rows = (await page!.show('DbMenstruation')).filter(({ isDelete }) => !isDelete)
      const entries = rows.filter(isEntry).map(({ shared }) => JSON.parse(String(shared.content)).db_context.text)
      const [spent, booked] = [rows.filter(isRead).map(({ word }) => word), entries].map((words) => words.sort().join(', '))
      return spent === booked ? [] : `${name} has entries for ${booked}\n  but records of ${spent}`
    }),
  )
  return faults.flat()
}

/** Entries come and go with their records, whatever becomes of a phone's own change. */
export const isEntry = ({ shared }: Version) => String(shared.form_name).startsWith('accounting_')

const isRead = ({ shared, word }: Version) =>
  shared.form_name === 'voice_record' &&
  shared.storage_mode === 'cloud' &&
  !String(shared.attribute).includes('"parent_id_index"') &&
  word !== undefined
