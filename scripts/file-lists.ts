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

/** The page knows which feature has which named page, and loads its `routes.ts` when one of them is opened. */
const pageList = 'app/shell/feature-pages.ts'
const routesFile = /^app\/features\/([^/]+)\/routes\.ts$/
const pageName = /^ {2}'(\/[^']*)':/gm

const isLoaded = (path: string) => !/\.test\.ts$|\/testing\//.test(path)

export function writeFileLists() {
  const paths = globSync('app/**/*.ts').map((path) => path.replaceAll('\\', '/')).filter(isLoaded).sort()
  // A change of branches takes files away while they are listed.
  const files = paths.filter((path) => existsSync(path)).map((path) => ({ path, text: readFileSync(path, 'utf8') }))
  for (const { list, folder, holds } of lists) {
    const found = files.filter(({ path, text }) => path.startsWith(`${folder}/`) && holds.test(text))
    write(list, found.map(({ path }) => `import '${addressOf(path, list)}'\n`).join(''))
  }
  write(pageList, `export const featureOf: Record<string, string> = {\n${files.flatMap(pagesIn).join('')}}\n`)
}

function pagesIn({ path, text }: { path: string; text: string }) {
  const feature = routesFile.exec(path)?.[1]
  return feature ? Array.from(text.matchAll(pageName), ([, name]) => `  '${name}': '${feature}',\n`) : []
}

const addressOf = (path: string, list: string) =>
  dirname(path).startsWith(dirname(list)) ? `./${relative(dirname(list), path)}` : `#${path}`

/** A file that stays the same keeps its date, so that nothing is built again. */
function write(path: string, text: string) {
  if (!existsSync(path) || readFileSync(path, 'utf8') !== text) writeFileSync(path, text)
}
