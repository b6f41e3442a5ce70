/*
 * Gives each test a scope; failed tests are explained before their things close.
 */
import { afterAll, afterEach, beforeEach } from 'vitest'
import { closeScope, explainAll, openScope } from './scope.ts'

beforeEach(openScope)
afterEach(async ({ task }) => {
  if (task.result?.state === 'fail') await explainAll(task.name)
  await closeScope()
})
afterAll(closeScope)
