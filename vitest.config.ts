import { defineConfig, mergeConfig } from 'vitest/config'
import appConfig from './vite.config.ts'

export default defineConfig((env) =>
  mergeConfig(appConfig(env), {
    resolve: { mainFields: ['module', 'main'] },
    test: {
      environment: 'jsdom',
      include: ['{src,service,tooling}/**/*.test.ts'],
      env: { TZ: 'Asia/Shanghai' },
      // One process for all files: most of the time goes into loading the app.
      isolate: false,
      maxWorkers: 1,
      // On a busy machine, a random history takes its seconds.
      testTimeout: 30_000,
      setupFiles: 'tooling/cleanUpTests.ts',
      server: { deps: { inline: [/vant/] } },
    },
  }),
)
