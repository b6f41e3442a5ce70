import { defineConfig, mergeConfig } from 'vitest/config'
import appConfig from './vite.config.ts'

const common = { environment: 'node', testTimeout: 20_000 } as const

export default mergeConfig(appConfig, defineConfig({
  test: {
    projects: [
      {
        extends: true,
        test: { ...common, name: 'units', include: ['{app,protocol,server}/**/*.test.ts'] },
      },
      {
        extends: true,
        test: {
          ...common,
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/prepare.ts',
          setupFiles: 'tests/support/setup.ts',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
}))
