import { readdir } from 'node:fs/promises'
import { closeScope } from '#tests/support/scope.ts'
import prepare from '#tests/support/prepare.ts'
import { describeFigure, type Figure } from './figure.ts'

const [wanted = ''] = process.argv.slice(2)
const files = (await readdir(import.meta.dirname)).filter((file) => file.endsWith('.bench.ts') && file.includes(wanted))

/** For the sources as well, which are served without a build. */
process.env.NODE_ENV = 'production'
await prepare()
for (const file of files) {
  const { measure } = (await import(`./${file}`)) as { measure(): Promise<Figure[]> }
  for (const figure of await measure()) console.log(describeFigure(figure))
  await closeScope()
}
process.exit()
