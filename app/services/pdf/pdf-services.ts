/*
 * Turns records into a PDF file and answers with its path. What the document shows is gathered
 * here first, as plain texts and the bytes of the logo; a worker lays it out, and the Blob it
 * answers with is written to a folder of the user's.
 */
import { toFormat } from '#app/base/date-texts.ts'
import { downloadPage } from '#app/base/environment.ts'
import { getUserId } from '#app/base/login.ts'
import { now, today } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getLoginUser } from '#app/data/user/db-user.ts'
import { AskedWorker } from '#app/platform/asked-worker.ts'
import { files, folders } from '#app/platform/files.ts'
import type { Content } from './create-pdf.ts'
import { fileNameOf } from './file-name.ts'
import type { RecordText } from './record-card.ts'

/** Makes one document of the records, in their order, and answers with the path of its file among the user's own. */
async function generatePdf(records: readonly DbMenstruation[], title: string) {
  const pdf = await write(await contentOf(records))
  const path = `${folders.document}/${getUserId()}/${fileNameOf(title, now())}`
  await files.write(path, pdf)
  return path
}

/** In a thread of its own, which ends with the document. */
async function write(content: Content) {
  const writer = new AskedWorker<Content>(
    () => new Worker(new URL('./pdf-worker.ts', import.meta.url), { type: 'module', name: 'pdf' }),
  )
  try {
    // Without this await the finally would end the worker before it has answered.
    return await writer.ask<Blob>(content)
  } finally {
    writer.end()
  }
}

async function contentOf(records: readonly DbMenstruation[]): Promise<Content> {
  const logo = await fetch('/assets/app/icon-512.png')
  return {
    userName: getLoginUser()?.getUserName() || '未登录用户',
    date: toFormat(today(), 'yyyy年MM月dd日'),
    logo: new Uint8Array(await logo.arrayBuffer()),
    address: downloadPage(),
    records: records.map(textOf),
  }
}

/**
 * A worker gets copies of plain data, without the methods of a record, so these are called here.
 * Nineteen characters reach to the second, as in 2024-03-05T08:09:10.
 */
const textOf = (record: DbMenstruation): RecordText => ({
  date: record.getDate().slice(0, 19),
  say: record.isVoiceRecord() ? record.say : '',
  keywords: [...record.keywords],
})

export const PdfServices = { generatePdf }
