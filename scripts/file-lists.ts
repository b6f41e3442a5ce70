// Files that are found by what they do: whoever adds one enters it nowhere. The lists are written before anything runs.
import { existsSync, globSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, relative } from 'node:path/posix'

const lists = [
  // Whoever reads records must know their payloads by name.
  { list: 'app/data/registered-types.ts', folder: 'app/data/menstruation', holds: /^registerType\(/m },
  // The workers that read and write rows know their classes.
  { list: 'app/data/collections.ts', folder: 'app/data', holds: /^(export )?const \w+ = defineCollection\(/m },
  // The database worker knows every collection and procedure.
  { list: 'app/shell/schema.ts', folder: 'app', holds: /^(export )?(const \w+ = )?(defineCollection|defineProcedure|reviewRescued)\(/m },
  // The compute workers know every task.
  { list: 'app/shell/tasks.ts', folder: 'app', holds: / extends BaseThreadStaticMethod \{/ },
]

const isLoaded = (path: string) => !/\.test\.ts$|\/testing\//.test(path)

export function writeFileLists() {
  const paths = globSync('app/**/*.ts').map((path) => path.replaceAll('\\', '/')).filter(isLoaded).sort()
  const files = paths.map((path) => ({ path, text: readFileSync(path, 'utf8') }))
  for (const { list, folder, holds } of lists) {
    const found = files.filter(({ path, text }) => path.startsWith(`${folder}/`) && holds.test(text))
    write(list, found.map(({ path }) => `import '${addressOf(path, list)}'\n`).join(''))
  }
}

const addressOf = (path: string, list: string) =>
  dirname(path).startsWith(dirname(list)) ? `./${relative(dirname(list), path)}` : `#${path}`

/** A file that stays the same keeps its date, so that nothing is built again. */
function write(path: string, text: string) {
  if (!existsSync(path) || readFileSync(path, 'utf8') !== text) writeFileSync(path, text)
}
