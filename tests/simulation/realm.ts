import { createRequire } from 'node:module'
import { join } from 'node:path'
import { Script } from 'node:vm'
import { rolldown } from 'rolldown'
import type * as Code from './code/main.ts'

type Globals = Record<string, unknown>
type Start = (exports: object, require: NodeJS.Require, ...globals: unknown[]) => void

const globalNames = ['MessageChannel', 'console', 'crypto']

/** Sealed messages would take real time, and threads whose order nobody can repeat. */
const openCipher = {
  name: 'open-cipher',
  resolveId: (name: string) => (name === '#protocol/cipher.ts' ? join(import.meta.dirname, 'code/cipher.ts') : null),
}

export type StartThread = (globals: Globals) => typeof Code

/** The phone's code in one piece, which can be started any number of times: each time it is a new thread. */
export async function loadCode(): Promise<StartThread> {
  const bundle = await rolldown({
    input: join(import.meta.dirname, 'code/main.ts'),
    platform: 'node',
    // Libraries keep nothing of a phone.
    external: /^[a-z@]/,
    plugins: [openCipher],
    transform: { define: { 'import.meta.env': '{}', 'import.meta.hot': 'undefined', 'import.meta.url': '""' } },
    logLevel: 'silent',
  })
  const { output } = await bundle.generate({ format: 'cjs', sourcemap: 'inline', codeSplitting: false })
  const filename = join(import.meta.dirname, 'phone.cjs')
  const script = new Script(`(function (exports, require, ${globalNames}) {${output[0].code}\n})`, { filename })
  const start = script.runInThisContext() as Start
  const require = createRequire(import.meta.url)
  return (globals) => {
    const exports = {}
    start(exports, require, ...globalNames.map((name) => globals[name]))
    return exports as typeof Code
  }
}
