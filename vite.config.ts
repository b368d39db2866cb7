import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { localService } from './service/vitePlugin.ts'
import { findAnswerTypes } from './tooling/answerTypes.ts'
import { contentSecurityPolicy } from './tooling/contentSecurityPolicy.ts'
import { eagerCompile } from './tooling/eagerCompile.ts'
import { retriableImports } from './tooling/retriableImports.ts'
import { rpx } from './tooling/rpx.ts'
import { vantIconFont } from './tooling/vantIconFont.ts'
import { vantStyles } from './tooling/vantStyles.ts'

export default defineConfig(({ mode }) => ({
  base: './',
  plugins: [
    // DingTalk draws this element itself, with a department's name in it.
    vue({
      features: { optionsAPI: false },
      template: { compilerOptions: { isCustomElement: (tag) => tag === 'dt-open-data' } },
    }),
    vantStyles(),
    vantIconFont(),
    contentSecurityPolicy(),
    eagerCompile(),
    retriableImports(),
    localService(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { ANSWER_TYPES: findAnswerTypes() },
  css: { postcss: { plugins: [rpx()] } },
  // Bundled ahead, Vant's styles would be found page by page, and each find reloads the browser.
  optimizeDeps: { exclude: ['vant'] },
  server: { host: '127.0.0.1' },
  preview: { host: '127.0.0.1' },
  clearScreen: false,
  build: {
    // Most packages ask for their licence to come along.
    license: { fileName: 'licenses.md' },
    // DingTalk on Android brings its own Chromium 100.
    target: ['chrome100', 'safari15.4'],
    rolldownOptions: {
      output: {
        // On a slow line, a small file takes as long as a large one. So what most people open first comes in few files.
        // Each group has what these files need, except for what is in a group above it.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'] },
            { name: 'main-page', test: /features\/home\/pages\/index\.vue/ },
            // They are opened by people whose line is slow, and who need nothing else.
            { name: 'outsiders', test: /(h5CorrectiveReply|mine\/invitation)\.vue/ },
            { name: 'tabs', test: /pages\/(workbench|object|mine)\/index\.vue/ },
            // Maps, charts and the like stay apart, since few pages need them.
            { name: 'widgets', test: /src\/widgets\/|node_modules\//, minShareCount: 3 },
            { name: 'form', test: /pages\/workbench\/indexForm\.vue/ },
            { name: 'interpreter', test: /script\/interpreter\.ts|quickjs/ },
          ],
        },
      },
    },
    // The storage's client is this large. It is fetched with the first attachment.
    chunkSizeWarningLimit: 700,
    // The mode "developer" is the production build plus the developers' pages, for tests and the benchmark.
    outDir: mode === 'developer' ? '.cache/developer' : 'dist',
  },
}))
