import { startVitest, type TestModule, type TestSuite } from 'vitest/node'
import { buildApp } from '#server/build.ts'
import { runChecks } from './checks.ts'

const filters = process.argv.slice(2)
// The first tests don't need the app; should it fail, those that do say so.
if (!filters.length) buildApp().catch(() => {})
const [checks, vitest] = await Promise.all([runChecks(), startVitest('test', filters, { watch: false })])
await vitest.close()

const modules = vitest.state.getTestModules()
if (!modules.length) {
  console.log(`No test found for ${filters.join(' ')}`)
  process.exit(1)
}
const tests = modules.flatMap((module) => [...module.children.allTests()].map((test) => test.result().state))
const brokenSuites = modules.flatMap((module) => [module, ...module.children.allSuites()]).filter(isBroken)
const strayErrors = vitest.state.getUnhandledErrors()
const passed = checks.passed + tests.filter((state) => state === 'passed').length
const failed = checks.failed + tests.filter((state) => state === 'failed').length + brokenSuites.length + strayErrors.length

// Those that came after the last test are in no report.
for (const error of strayErrors) console.log('Error outside the tests:', error)
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)

/** Something failed around its tests. */
function isBroken(suite: TestModule | TestSuite) {
  return suite.errors().length > 0
}
