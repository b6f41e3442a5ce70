import { startVitest, type TestModule } from 'vitest/node'
import { buildApp } from '#server/build.ts'
import { runChecks } from './checks.ts'

const filters = process.argv.slice(2)
// The first tests don't need the app; should it fail, those that do say so.
if (!filters.length) buildApp().catch(() => {})
const [checks, vitest] = await Promise.all([runChecks(), startVitest('test', filters, { watch: false })])
const modules = vitest.state.getTestModules()
const tests = modules.flatMap((module) => [...module.children.allTests()].map((test) => test.result().state))
const faults = modules.filter(isUnreadable).length + vitest.state.getUnhandledErrors().length
const passed = checks.passed + tests.filter((state) => state === 'passed').length
const failed = checks.failed + tests.filter((state) => state === 'failed').length + faults
await vitest.close()

console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)

function isUnreadable(module: TestModule) {
  return module.errors().length > 0
}
