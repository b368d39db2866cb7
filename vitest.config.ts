import { defineConfig, mergeConfig } from 'vitest/config'
import appConfig from './vite.config.ts'

export default defineConfig((env) =>
  mergeConfig(appConfig(env), {
    resolve: { mainFields: ['module', 'main'] },
    test: {
      environment: 'jsdom',
      include: ['{src,service,tooling}/**/*.test.ts'],
      env: { TZ: 'Asia/Shanghai' },
      restoreMocks: true,
      unstubGlobals: true,
      server: { deps: { inline: [/vant/] } },
    },
  }),
)
