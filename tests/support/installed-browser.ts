/*
 * Looks up the Chrome or Chromium that the tests run in, and installs one when the lookup finds
 * none. Installing and launching rely on the same lookup, so a fresh install counts only if it
 * lands on the PATH or where playwright-core expects its own.
 */
import { execFileSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join, resolve } from 'node:path'
import { chromium } from 'playwright-core'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'chrome.exe']

/** The browser of the setting `BROWSER_PATH`, of the PATH, or the one installed by the test library. */
export function findBrowser() {
  // Wins without a check, so setting it also keeps installBrowser from installing.
  if (process.env.BROWSER_PATH) return process.env.BROWSER_PATH
  const folders = (process.env.PATH ?? '').split(delimiter)
  const candidates = folders.flatMap((folder) => names.map((name) => join(folder, name)))
  // Earlier PATH folders win over later ones, and within a folder the order of names decides;
  // undefined when nothing can be executed.
  return [...candidates, chromium.executablePath()].find(isProgram)
}

export function installBrowser() {
  if (findBrowser()) return
  console.log('Installing a browser for the tests …')
  try {
    if (isDebianRoot()) installFromDebian()
    else run(process.execPath, resolve('node_modules/playwright-core/cli.js'), 'install', 'chromium')
  } catch (cause) {
    throw new Error('The tests need Chrome or Chromium. Install one, or name it in BROWSER_PATH.', { cause })
  }
}

/**
 * Windows has no getuid, so the answer there is false.
 */
const isDebianRoot = () => process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')

/** A new machine may still be installing something else, and a download may break off. */
const patiently = ['-o', 'DPkg::Lock::Timeout=300', '-o', 'Acquire::Retries=3']

function installFromDebian() {
  run('apt-get', ...patiently, 'update')
  run('apt-get', ...patiently, 'install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji')
}

function run(program: string, ...parameters: string[]) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  // Blocks until the program ends and throws on a non-zero exit code, which installBrowser turns
  // into its own message.
  execFileSync(program, parameters, { env, stdio: ['ignore', 'ignore', 'inherit'] })
}

function isProgram(path: string) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
