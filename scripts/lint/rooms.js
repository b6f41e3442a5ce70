// Imports go only downwards through the rooms that docs/architecture.md lists, and name files with their ending.
import { readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
import { isTest, wayBetween } from './circles.js'

const root = join(import.meta.dirname, '../..')
const aliases = Object.keys(JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).imports)

/**
 * Each list holds the one before, so a room added to `data` opens to link, services, kit and the
 * features at once.
 */
const data = ['app/base', 'app/store', 'app/platform']
const link = ['protocol', 'app/data', ...data]
const services = ['app/link', ...link]
const kit = ['app/services', ...services]
const feature = ['app/kit', ...kit]
const below = {
  protocol: [],
  server: ['protocol'],
  'app/base': [],
  'app/store': ['app/base'],
  'app/platform': ['app/base'],
  'app/data': data,
  'app/link': link,
  'app/services': services,
  'app/kit': kit,
}

/** The room of a path, such as `app/base` or `app/features/diary`; loose files have none. */
function roomOf(path) {
  // `app/features/diary/index.ts` gives `app/features/diary`, `server/core.ts` gives `server`, and
  // `app/main.ts` has no third part and so no room.
  const [top, second, third] = path.split('/')
  if (top === 'app' && second === 'features') return `app/features/${third}`
  if (top === 'app') return third && `app/${second}`
  return top in below ? top : undefined
}

function mayImport(from, to, path) {
  // The shell may import anything, and no list names it, so no other room may import it. Features
  // have no entry in `below`: they fall back to the `feature` list, and reach each other only
  // through `index.ts`.
  if (from === to || from === 'app/shell') return true
  if (from.startsWith('app/features/') && to.startsWith('app/features/')) return path === `${to}/index.ts`
  return (below[from] ?? feature).includes(to)
}

/** The features of the circle that the import closes. */
function circleOf(from, to) {
  // If diary imports money and money already needs diary, the way back is money → diary, and the
  // text becomes diary → money → diary. Unless both rooms are features there is nothing to look
  // for.
  const [first, next] = [from, to].map((room) => /^app\/features\/(.+)/.exec(room)?.[1])
  const way = first && next && first !== next ? wayBetween(next, first) : undefined
  return way && [first, ...way].join(' → ')
}

function resolveImport(file, specifier) {
  return specifier.startsWith('#') ? specifier.slice(1) : join(dirname(file), specifier).split(sep).join('/')
}

function check(context, source) {
  // An export without `from` has no source, and a computed `import()` no string: both are passed
  // over, like packages and the aliases that package.json names whole.
  const specifier = source?.value
  if (typeof specifier !== 'string' || !/^[#.]/.test(specifier) || aliases.includes(specifier)) return
  // A query such as `?raw` may follow the ending. After this report the check goes on, as a path
  // without ending still has a room.
  if (!/\.\w+(\?[\w&]+)?$/.test(specifier)) context.report({ node: source, messageId: 'ending' })

  const file = relative(root, context.filename).split(sep).join('/')
  const path = resolveImport(file, specifier)
  const [from, to] = [roomOf(file), roomOf(path)]
  // Tests may reach into any room, but they too must name endings.
  if (!from || !to || isTest(file)) return
  if (!mayImport(from, to, path)) return context.report({ node: source, messageId: 'upwards', data: { from, to } })
  const circle = circleOf(from, to)
  if (circle) context.report({ node: source, messageId: 'circle', data: { circle } })
}

export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      ending: 'Name the file with its ending, so that Node.js finds it too.',
      upwards: '{{from}} may not import {{to}}: docs/architecture.md says what lies below what.',
      circle: 'These features import each other in a circle: {{circle}}. What both need belongs below them.',
    },
  },
  create: (context) => ({
    ImportDeclaration: ({ source }) => check(context, source),
    ExportNamedDeclaration: ({ source }) => check(context, source),
    ExportAllDeclaration: ({ source }) => check(context, source),
    ImportExpression: ({ source }) => check(context, source),
    TSImportType: ({ source }) => check(context, source),
  }),
}
