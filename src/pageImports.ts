// Where the files of the pages and parts are. With what each of them needs, this list is a fifth of the start's script,
// so it comes after the first page.
import type { Component } from 'vue'

interface Module {
  default: Component
}

export const pages = import.meta.glob<Module>([
  './**/pages/**/*.vue',
  './**/components/kw-*/**/*.vue',
  '!./features/sign-in/pages/login/index.vue',
  '!./widgets/components/kw-vendor/vesko-popup/*',
  '!./features/developer/**',
])

/** With them, built-in applications show their records. A file bears the `pageDataType`. */
export const parts = import.meta.glob<Module>('./features/*/parts/*.vue')
