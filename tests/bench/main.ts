import { readdir } from 'node:fs/promises'
import { closeScope } from '#tests/support/scope.ts'
import prepare from '#tests/support/prepare.ts'
import { describeFigure, type Figure } from './figure.ts'

const wanted = process.argv.slice(2)
const isWanted = (file: string) => !wanted.length || wanted.some((name) => file.includes(name))
const files = (await readdir(import.meta.dirname)).filter((file) => file.endsWith('.bench.ts') && isWanted(file))
if (!files.length) throw new Error(`No benchmark found for ${wanted.join(' ')}`)

/** Minutes. The longest measurement, that of the timeline, takes less than seven on two cores. */
const patience = 15

/** For the sources as well, which are served without a build. */
process.env.NODE_ENV = 'production'
await prepare()
for (const file of files) {
  try {
    for (const figure of await measure(file)) console.log(describeFigure(figure))
  } catch (error) {
    process.exitCode = 1
    console.error(`FAILED ${file}:`, error)
  }
  await closeScope()
}
process.exit()

async function measure(file: string) {
  const { measure } = (await import(`./${file}`)) as { measure(): Promise<Figure[]> }
  return Promise.race([measure(), giveUp()])
}

async function giveUp(): Promise<never> {
  await new Promise((done) => setTimeout(done, patience * 60_000))
  throw new Error(`No end after ${patience} minutes`)
}
