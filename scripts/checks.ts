/*
 * Runs the type check and the linter side by side as child processes, prints a verdict with the
 * output of each, and counts the results.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'

const checks = {
  types: ['vue-tsc/bin/vue-tsc.js', '--noEmit', '--incremental', '--tsBuildInfoFile', '.cache/types.json'],
  lint: ['eslint/bin/eslint.js', '.', '--max-warnings=0', '--cache', '--cache-location', '.cache/lint.json'],
}

/** Answers with the number of checks that passed and failed. */
export async function runChecks() {
  const results = await Promise.all(Object.entries(checks).map(([name, command]) => runCheck(name, command)))
  return { passed: results.filter(Boolean).length, failed: results.filter((isGood) => !isGood).length }
}

async function runCheck(name: string, [program, ...parameters]: string[]) {
  // The tools run under the same Node executable as this script; the relative path needs the
  // project root as working directory.
  const check = spawn(process.execPath, [`node_modules/${program}`, ...parameters], { stdio: ['ignore', 'pipe', 'pipe'] })
  const output: Buffer[] = []
  for (const stream of [check.stdout, check.stderr]) stream.on('data', (chunk: Buffer) => output.push(chunk))
  // Unlike "exit", "close" waits until both output streams have ended, so the buffer is complete
  // when printed.
  const [code] = await once(check, 'close')
  process.stdout.write(`${name}: ${code === 0 ? 'good' : 'FAILED'}\n${Buffer.concat(output)}`)
  return code === 0
}
