import { defineConfig, mergeConfig } from 'vitest/config'
import base from './vite.config.ts'

/** Long enough for a busy machine, so only something that hangs takes longer. */
const LONGEST_TEST = 300_000

/** Polled conditions get more time as well, for busy machines. */
const polls = { poll: { timeout: 30_000 } }

/** Three kinds of tests: the client on a simulated page, the local back end, and the client in a browser. */
export default mergeConfig(
  base,
  defineConfig({
    test: {
      // The files of a worker share their modules, so each worker loads the control kit only once.
      isolate: false,
      pool: 'threads',
      // Many tests make something fail on purpose, so only failed tests print their log.
      silent: 'passed-only',
      projects: [
        {
          extends: true,
          test: {
            name: 'client',
            include: ['{src,test}/**/*.test.ts'],
            environment: 'happy-dom',
            testTimeout: LONGEST_TEST,
            hookTimeout: LONGEST_TEST,
            expect: polls,
            environmentOptions: { happyDOM: { url: 'http://acme.localhost/' } },
            // Node.js 25 and later have their own `localStorage`, which would hide that of the page.
            execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
            setupFiles: ['test/setup.ts'],
            env: {
              VITE_ENVIRONMENT: 'development',
              VITE_DEVELOPMENT_ORIGIN: 'http://localhost:4001',
              VITE_DEVELOPMENT_ANALYTICS_ORIGIN: 'http://localhost:4001/analytics',
              VITE_LIST_SERVICE_ORIGIN: 'http://localhost:4001',
            },
            css: false,
            server: { deps: { inline: ['vuetify'] } },
          },
        },
        {
          test: {
            name: 'back end',
            include: ['{backend,scripts}/**/*.test.ts'],
            testTimeout: LONGEST_TEST,
            expect: polls,
          },
        },
        {
          test: {
            name: 'browser',
            include: ['e2e/**/*.test.ts'],
            globalSetup: ['e2e/served-client.ts'],
            testTimeout: LONGEST_TEST,
            expect: polls,
            hookTimeout: LONGEST_TEST,
          },
        },
      ],
    },
  }),
)
