import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { findChromium } from './scripts/chromium.js'
import { seeFirst } from './tests/phone/see_first.ts'
import vite from './vite.config.ts'

const setupFiles = ['src/platform/async_context/install.ts']
const globalSetup = ['src/platform/http/echo_server.setup.ts']
/** A browser that stumbles for a moment is no fault; what fails three times is one. */
const retry = 2

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      // A busy machine is no fault of the code; what hangs is found all the same.
      testTimeout: 60_000,
      hookTimeout: 60_000,
      expect: { poll: { timeout: 20_000 } },
      slowTestThreshold: 10_000,
      // Tests provoke errors on purpose; what was printed helps only where one fails.
      silent: 'passed-only',
      projects: [
        {
          extends: true,
          test: {
            name: 'node',
            environment: 'node',
            include: ['{src,local_services,scripts}/**/*.test.{ts,tsx}'],
            exclude: ['**/*.browser.test.*'],
            setupFiles: [...setupFiles, 'tests/tidy_up.setup.ts'],
            // A thread of its own for each file would more than double the time.
            pool: 'threads',
            isolate: false,
            globalSetup,
          },
        },
        {
          extends: true,
          test: {
            name: 'browser',
            include: ['src/**/*.{browser,both}.test.{ts,tsx}'],
            setupFiles: [...setupFiles, 'tests/see_first.setup.ts'],
            globalSetup,
            retry,
            browser: {
              commands: { seeFirst: ({ page, iframe }) => seeFirst(page, iframe) },
              enabled: true,
              headless: true,
              screenshotFailures: false,
              provider: playwright({
                launchOptions: {
                  executablePath: findChromium(),
                  // As on phones, a finger no longer taps after 8 pixels; pages are shown smaller here.
                  args: ['--use-fake-device-for-media-stream', '--touch-slop-distance=6'],
                },
                contextOptions: { permissions: ['microphone'] },
              }),
              instances: [{ browser: 'chromium', viewport: { width: 412, height: 915 } }],
            },
          },
        },
        {
          extends: true,
          // Journeys hand functions over to the browser, which must not need helpers of the lowered ones.
          oxc: { target: 'es2022' },
          test: {
            name: 'journeys',
            environment: 'node',
            include: ['tests/journeys/*.journey.ts'],
            globalSetup: ['tests/journeys/build.setup.ts'],
            // After all others, and fewer at once: each file runs a browser of its own.
            sequence: { groupOrder: 1 },
            testTimeout: 120_000,
            retry,
            maxWorkers: '50%',
          },
        },
      ],
    },
  }),
)
