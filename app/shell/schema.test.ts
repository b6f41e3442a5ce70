/*
 * Searches the app's source text for definitions and checks that importing `schema.ts` and
 * `database.ts` has registered each one found.
 */
import { globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { collectionNamed } from '#app/store/collection.ts'
import { procedureNamed } from '#app/store/procedure.ts'
import '#app/store/database.ts'
import './schema.ts'

const files = globSync('app/**/*.ts').filter((file) => !/test|vitest/.test(file))
const source = files.map((file) => readFileSync(file, 'utf8')).join('\n')
const namesIn = (pattern: RegExp) => [...source.matchAll(pattern)].map(([, name]) => name!)

test('the database worker knows every collection and procedure', () => {
  // `defineCollection({ type: DbTags` yields `DbTags`; a definition is found only if `type` is its
  // first property.
  for (const name of namesIn(/defineCollection\(\{\s*type: (\w+)/g)) expect(() => collectionNamed(name)).not.toThrow()
  for (const name of namesIn(/defineProcedure\('(\w+)'/g)) expect(() => procedureNamed(name)).not.toThrow()
})
