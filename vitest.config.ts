import { availableParallelism } from 'node:os'
import { defineConfig, mergeConfig } from 'vitest/config'
import { limits } from './tests/support/limits.ts'
import appConfig from './vite.config.ts'

const browserTests = '**/*.browser.test.ts'
const patience = { testTimeout: limits.test, hookTimeout: limits.test, expect: { poll: { timeout: limits.wait } } }
const cores = availableParallelism()
const otherFolders = ['**/node_modules/**', '**/.cache/**']

export default mergeConfig(appConfig, defineConfig({
  test: {
    // Nobody can call back what is still being loaded when the last test ends.
    onUnhandledError: ({ name }) => name !== 'EnvironmentTeardownError',
    projects: [
      {
        extends: true,
        test: {
          ...patience,
          name: 'node',
          include: ['**/*.test.ts'],
          exclude: [browserTests, ...otherFolders],
          setupFiles: 'tests/support/patience.ts',
          // With a single worker they would come last, and the browser wait for the app to be built.
          maxWorkers: Math.max(2, cores - 1),
          // Its controls import their styles, which Node.js can't read.
          server: { deps: { inline: ['vant'] } },
        },
      },
      {
        extends: true,
        test: {
          ...patience,
          name: 'browser',
          include: [browserTests],
          exclude: otherFolders,
          globalSetup: 'tests/support/prepare.ts',
          setupFiles: 'tests/support/setup.ts',
          // The files of one process share a browser.
          isolate: false,
          maxWorkers: Math.max(Math.min(3, cores), cores / 2),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
}))
