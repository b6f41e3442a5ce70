// Runs a file of this project with the project's own Node.js: `node scripts/run.js FILE [ARGUMENTS]`.
// Any Node.js from 20 on can start it: it first installs what the lock file asks for.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, realpathSync } from 'node:fs'
import module from 'node:module'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

const root = dirname(dirname(fileURLToPath(import.meta.url)))
const isWindows = process.platform === 'win32'
const ownNode = join(root, 'node_modules/node/bin', isWindows ? 'node.exe' : 'node')

// Makes the relative paths below hold wherever the command was given; FILE too is looked up from
// here.
process.chdir(root)
if (!isInstalled()) install()
// The project's Node.js comes back to this line as the child of `runThere`, and then runs the file
// itself. Installing must come first, as `realpathSync` throws if `ownNode` is missing.
if (realpathSync(process.execPath) === realpathSync(ownNode)) await runHere()
else runThere()

function isInstalled() {
  const installed = readPackages('node_modules/.package-lock.json')
  const wanted = Object.entries(readPackages('package-lock.json'))
  // The empty path is the project itself, and optional packages may be missing on some systems.
  // Any other package that is absent or has a different version calls for a new installation.
  return existsSync(ownNode) && wanted.every(([path, { version, optional }]) =>
    path === '' || optional || installed[path]?.version === version)
}

function readPackages(file) {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {}
}

function install() {
  console.log('Installing packages …')
  if (lacksAtomic()) installAtomic()
  const command = 'npm ci --no-audit --no-fund --loglevel=error --include=dev'
  const { status } = spawnSync(command, { shell: true, stdio: ['ignore', 'inherit', 'inherit'] })
  if (status !== 0) stop(`"${command}" failed: its message above says why.`)
  if (!existsSync(ownNode)) stop('npm left out install scripts: allow them (ignore-scripts=false) and start again.')
}

/** Current builds of Node.js need this library, which slim systems leave out. */
function lacksAtomic() {
  if (process.platform !== 'linux') return false
  // Ordinary users often lack these folders in their PATH, and `ldconfig` usually lies there. If
  // it can't be run, nothing counts as lacking.
  const env = { PATH: `${process.env.PATH}:/sbin:/usr/sbin` }
  const { stdout } = spawnSync('ldconfig', ['-p'], { encoding: 'utf8', env })
  return Boolean(stdout) && !stdout.includes('libatomic.so.1')
}

function installAtomic() {
  // `getuid` doesn't exist on Windows, but `lacksAtomic` lets only Linux come here.
  const isDebianRoot = process.getuid() === 0 && existsSync('/usr/bin/apt-get')
  const command = 'apt-get update -qq && apt-get install -y -qq libatomic1'
  const isDone = isDebianRoot && spawnSync(command, { shell: true, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0
  if (!isDone) stop('Please install the system library libatomic.so.1 (Debian and Ubuntu: libatomic1), then start again.')
}

function stop(message) {
  console.error(message)
  process.exit(1)
}

async function runHere() {
  module.enableCompileCache('.cache/node')
  // Takes out run.js, so that the file finds its arguments from index 2 on, as push.ts expects:
  // [node, run.js, push.ts, phone] becomes [node, push.ts, phone].
  process.argv.splice(1, 1)
  const { writeFileLists } = await import('./file-lists.ts')
  writeFileLists()
  await import(pathToFileURL(resolve(process.argv[1])).href)
}

function runThere() {
  const child = spawn(ownNode, process.argv.slice(1), { stdio: 'inherit' })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => child.kill(signal))
  // A child ended by a signal has no code, and counts as failed.
  child.on('exit', (code, signal) => process.exit(code ?? (signal ? 1 : 0)))
}
