// Imports go only downwards through the rooms that docs/architecture.md lists, and name files with their ending.
import { readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'

const root = join(import.meta.dirname, '../..')
const aliases = Object.keys(JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).imports)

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

const isTest = (path) => /\.test\.ts$|\/testing\//.test(path)

/** The room of a path, such as `app/base` or `app/features/diary`; loose files have none. */
function roomOf(path) {
  const [top, second, third] = path.split('/')
  if (top === 'app' && second === 'features') return `app/features/${third}`
  if (top === 'app') return third && `app/${second}`
  return top in below ? top : undefined
}

function mayImport(from, to, path) {
  if (from === to || from === 'app/shell') return true
  if (from.startsWith('app/features/') && to.startsWith('app/features/')) return path === `${to}/index.ts`
  return (below[from] ?? feature).includes(to)
}

function resolveImport(file, specifier) {
  return specifier.startsWith('#') ? specifier.slice(1) : join(dirname(file), specifier).split(sep).join('/')
}

function check(context, source) {
  const specifier = source?.value
  if (typeof specifier !== 'string' || !/^[#.]/.test(specifier) || aliases.includes(specifier)) return
  if (!/\.\w+(\?[\w&]+)?$/.test(specifier)) context.report({ node: source, messageId: 'ending' })

  const file = relative(root, context.filename).split(sep).join('/')
  const path = resolveImport(file, specifier)
  const [from, to] = [roomOf(file), roomOf(path)]
  if (from && to && !isTest(file) && !mayImport(from, to, path)) {
    context.report({ node: source, messageId: 'upwards', data: { from, to } })
  }
}

export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      ending: 'Name the file with its ending, so that Node.js finds it too.',
      upwards: '{{from}} may not import {{to}}: docs/architecture.md says what lies below what.',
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
