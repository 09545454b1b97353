import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { findChromium } from './scripts/chromium.js'
import { seeFirst } from './tests/phone/see_first.ts'
import vite from './vite.config.ts'

const setupFiles = ['src/platform/async_context/install.ts']
const globalSetup = ['src/platform/http/echo_server.setup.ts']
/** Tests in a browser sometimes fail by chance. Only those that fail three times in a row count as failed. */
const retry = 2

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      // Long, because a busy machine is no fault of the code. Tests that hang are found all the same.
      testTimeout: 60_000,
      hookTimeout: 60_000,
      expect: { poll: { timeout: 20_000 } },
      slowTestThreshold: 10_000,
      // Tests provoke errors on purpose, so their output helps only if one fails.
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
            // Files share their threads: a thread of its own for each would more than double the time.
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
                  // On phones, a touch that moves by more than 8 pixels is no tap. Here it is 6, because pages are
                  // shown smaller.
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
          // Journeys pass functions to the browser, where the helpers of lowered functions would be missing.
          oxc: { target: 'es2022' },
          test: {
            name: 'journeys',
            environment: 'node',
            include: ['tests/journeys/*.journey.ts'],
            globalSetup: ['tests/journeys/build.setup.ts'],
            // Runs after all other tests and with fewer workers, because each file starts a browser of its own.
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
