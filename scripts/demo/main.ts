/*
 * Runs the filling from the command line and prints who can log in afterwards. The server must be
 * up already, and DATA_DIR must be the folder where its login codes are found, because readCode()
 * looks for them there.
 */
import { parseArgs } from 'node:util'
import { readSmsCode } from '#server/testing/sms-code.ts'
import { people } from './family.ts'
import { fillServer } from './fill.ts'

const { PORT = '8080', DATA_DIR = '.data' } = process.env
const address = `http://localhost:${PORT}`
const { values } = parseArgs({
  options: { records: { type: 'string', default: '2500' }, seed: { type: 'string', default: '1' } },
})

// Any HTTP answer counts, even an error status; only a failed request turns into undefined.
if (!(await fetch(address).catch(() => undefined))) {
  console.error(`Nothing answers at ${address}: run "npm start" first.`)
  process.exit(1)
}
const readCode = (phone: string) => readSmsCode(DATA_DIR, phone)
const filled = await fillServer({
  address,
  readCode,
  count: Number(values.records),
  seed: Number(values.seed),
})

console.log(
  `${filled.records} records and ${filled.files} files are there. Log in with one of these numbers:`,
)
for (const { name, phone } of Object.values(people)) console.log(`  ${phone}  ${name}`)
console.log("The code appears on the server's console.")
