import { spawn } from 'node:child_process'
import { createHash, randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { mkdir, readFile, readdir, rename, rm, stat, utimes, writeFile } from 'node:fs/promises'
import { basename, extname, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const buildsFolder = '.cache/app'
const sources = ['index.html', 'vite.config.ts', 'package-lock.json', 'app', 'protocol', 'public', 'server/build.ts']
const packs = { '.gz': (data: Buffer) => promisify(gzip)(data), '.br': packWithBrotli }
/** The scripts that every start waits for. */
const isForStart = (path: string) => /^(start|home|schema|database-worker)-.*\.js$/.test(basename(path))
const dayMilliseconds = 86_400_000

/** Builds the app unless these very sources and settings are built already, and answers with the folder to serve. */
export async function buildApp() {
  const folder = join(buildsFolder, await fingerprint())
  if (!existsSync(folder)) await buildInto(folder)
  await utimes(folder, new Date(), new Date())
  return folder
}

async function fingerprint() {
  const hash = createHash('sha256')
  for (const path of (await Promise.all(sources.map(filesIn))).flat()) {
    const { size, mtimeMs } = await stat(path)
    hash.update(`${path} ${size} ${mtimeMs}\n`)
  }
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  hash.update(JSON.stringify(settings.sort()))
  return hash.digest('hex').slice(0, 16)
}

/** Several may build the same at once. */
async function buildInto(folder: string) {
  const draft = `${folder}.${randomUUID()}`
  await bundle(draft)
  await listFilesForOffline(draft)
  await compressFiles(draft)
  await rename(draft, folder).catch(() => rm(draft, { recursive: true }))
  await dropOldBuilds()
}

/** In a process of its own: the server keeps none of its memory, and a test run builds what users get. */
async function bundle(folder: string) {
  const options = ['--logLevel=warn', '--bypass-lock', '--emptyOutDir', '--outDir', folder]
  const parameters = ['node_modules/vite/bin/vite.js', 'build', ...options]
  const env = { ...process.env, NODE_ENV: 'production' }
  const [code] = await once(spawn(process.execPath, parameters, { env, stdio: ['ignore', 'inherit', 'inherit'] }), 'close')
  if (code !== 0) throw new Error('The app could not be built.')
}

/** Fonts the app gets when it runs, and keeps them itself; the map is in the page. */
const isKeptApart = (address: string) => address.startsWith('/assets/fonts/') || address === '/importmap.json'

/** Tells the service worker which files make up this version, each with its hash. */
async function listFilesForOffline(folder: string) {
  const worker = join(folder, 'service-worker.js')
  const files: Record<string, string> = {}
  for (const path of await filesIn(folder)) {
    const address = addressOf(relative(folder, path))
    if (path !== worker && !isKeptApart(address)) files[address] = await integrityOf(path)
  }
  const version = hashOf(JSON.stringify(files), 'hex')
  const parcels = await packTexts(folder)
  const code = await readFile(worker, 'utf8')
  await writeFile(worker, code.replace('__BUILD__', () => JSON.stringify({ version, files, parcels })))
}

const textTypes: Record<string, string> = { '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml' }

/** Letters in a parcel, at most: what a broken line costs. */
const parcelLength = 500_000

/**
 * A thousand small texts lie in a few files once more: a new phone on a weak line would wait for each. What the start
 * has fetched already isn't among them.
 */
async function packTexts(folder: string) {
  const parcels: [address: string, type: string, text: string][][] = [[]]
  let length = 0
  for (const path of await filesIn(folder)) {
    const type = textTypes[extname(path)]
    if (!type || isForStart(path) || basename(path) === 'service-worker.js') continue
    const text = await readFile(path, 'utf8')
    length += text.length
    if (length > parcelLength) {
      parcels.push([])
      length = text.length
    }
    parcels.at(-1)!.push([addressOf(relative(folder, path)), type, text])
  }
  await mkdir(join(folder, 'parcels'))
  return Promise.all(parcels.map((parcel, index) => writeParcel(parcel, join(folder, 'parcels', `${index}.json`), folder)))
}

async function writeParcel(parcel: [address: string, type: string, text: string][], path: string, folder: string) {
  await writeFile(path, JSON.stringify(parcel))
  const paths = parcel.map(([address]) => address)
  return { address: addressOf(relative(folder, path)), integrity: await integrityOf(path), paths }
}

const addressOf = (path: string) => encodeURI(`/${path.split(sep).join('/')}`).replace('/index.html', '/')

const integrityOf = async (path: string) => `sha256-${hashOf(await readFile(path), 'base64')}`

const hashOf = (data: string | Buffer, form: 'hex' | 'base64') => createHash('sha256').update(data).digest(form)

async function compressFiles(folder: string) {
  const files = (await filesIn(folder)).filter((path) => /\.(m?js|css|html|svg|json|wasm|webmanifest|ttf)$/.test(path))
  await Promise.all(files.map(compressFile))
}

async function compressFile(path: string) {
  const data = await readFile(path)
  for (const [ending, pack] of Object.entries(packs)) {
    const packed = await pack(data, path)
    if (packed.length < data.length) await writeFile(path + ending, packed)
  }
}

/** As small as can be takes ten times longer: only what holds up the first page is worth it. */
function packWithBrotli(data: Buffer, path: string) {
  const quality = isForStart(path) ? constants.BROTLI_MAX_QUALITY : 8
  return promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } })
}

/** Other servers may still serve a build of today, and finish another one meanwhile. */
async function dropOldBuilds() {
  for (const name of await readdir(buildsFolder)) {
    const path = join(buildsFolder, name)
    const { mtimeMs } = await stat(path).catch(() => ({ mtimeMs: Infinity }))
    if (Date.now() - mtimeMs > dayMilliseconds) await rm(path, { recursive: true, force: true })
  }
}

async function filesIn(path: string): Promise<string[]> {
  if (!(await stat(path)).isDirectory()) return [path]
  const entries = await readdir(path, { recursive: true, withFileTypes: true })
  return entries.filter((entry) => entry.isFile()).map((entry) => join(entry.parentPath, entry.name)).sort()
}
