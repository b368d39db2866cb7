import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/findChromium.js'

const TIME_ZONE = 'Asia/Shanghai'
// The local service runs in this process, and sends times of day to the phones.
process.env.TZ = TIME_ZONE

/** BROWSER=webkit runs the tests in the engine of Safari and of every iPhone. */
const isWebKit = process.env.BROWSER === 'webkit'

export default defineConfig({
  testDir: 'tests',
  // With PHONE=android or PHONE=ios the others run as on such a phone.
  testIgnore: process.env.PHONE ? ['devices.spec.ts', 'dingTalk*.spec.ts', 'phone.spec.ts'] : [],
  outputDir: '.cache/test-results',
  fullyParallel: true,
  // Tests of several pages and people take half of it on a busy machine.
  timeout: 60_000,
  // There, a page that is opened for the first time takes its seconds to show.
  expect: { timeout: 15_000 },
  forbidOnly: true,
  reporter: 'list',
  use: {
    // So a tap on what never shows fails as soon as an expectation of it.
    actionTimeout: 15_000,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: TIME_ZONE,
    screenshot: 'only-on-failure',
    browserName: isWebKit ? 'webkit' : 'chromium',
    launchOptions: isWebKit ? {} : { executablePath: findChromium() },
  },
})
