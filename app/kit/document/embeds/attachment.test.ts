/*
 * Reads attachments from JSON text such as a document carries, and checks which records are
 * accepted and which of those count as pictures.
 */
import { expect, test } from 'vitest'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { isPicture, readAttachment } from './attachment.ts'

const attachment = (fileExt: string) =>
  JSON.stringify(new DbFileInfo(DbFileInfoSourceType.note, { fileName: '作息表.pdf', fileExt }).toJson())

test('an attachment is known by its file record; what leads out of the folder of files is none', () => {
  const file = readAttachment(attachment('pdf'))!
  expect([file.fileName, isPicture(file), isPicture(readAttachment(attachment('JPG'))!)]).toEqual(['作息表.pdf', false, true])
  // A path inside the extension is refused just like text that holds no usable record, and nothing
  // throws.
  expect([attachment('pdf/../../settings'), '[]', 'no JSON', '{}'].map(readAttachment)).toEqual([undefined, undefined, undefined, undefined])
})
