import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import { defineConfig } from 'eslint/config'
import ts from 'typescript-eslint'
import { rooms } from './tooling/rooms.js'

export default defineConfig(
  { ignores: ['dist', '.cache', 'public', 'android', 'ios'] },
  js.configs.recommended,
  ts.configs.strictTypeChecked,
  vue.configs['flat/recommended'],
  prettier,
  {
    languageOptions: {
      parserOptions: { parser: ts.parser, projectService: true, extraFileExtensions: ['.vue'] },
    },
    rules: {
      // The type checker knows the globals.
      'no-undef': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-duplicate-imports': ['error', { allowSeparateTypeImports: true }],
      // A guard ends with what it says: `return refuse('请填写标题!')`.
      '@typescript-eslint/no-confusing-void-expression': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
      '@typescript-eslint/restrict-template-expressions': ['error', { allowNumber: true }],
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
      'vue/component-api-style': ['error', ['script-setup']],
      // A page's file is named by its path.
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      // The server's own names.
      'vue/prop-name-casing': ['error', 'camelCase', { ignoreProps: ['/_id$/'] }],
      'vue/require-default-prop': 'off',
    },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts'],
    plugins: { house: { rules: { rooms } } },
    rules: {
      'house/rooms': 'error',
      'no-console': ['error', { allow: ['warn', 'error'] }],
      'no-restricted-imports': [
        'error',
        { patterns: [{ group: ['vant/*'], message: "Import from 'vant'." }] },
      ],
    },
  },
  {
    // Node runs it as it is, and knows no `@`.
    files: ['service/**'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: '^@/(?!server$)',
              allowTypeImports: true,
              message: 'Import by a relative path that ends in `.ts`.',
            },
            {
              regex: '^@/server$|/src/server/(?!types/)',
              message: "Take types from '@/server/types'. This brings in the whole request layer.",
            },
          ],
        },
      ],
    },
  },
  {
    // A test can move the service's clock. The bucket plays another provider, with a clock of its own.
    files: ['service/**'],
    ignores: ['service/bucket/**', 'service/createWorld.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'MemberExpression[object.name="Date"][property.name="now"], NewExpression[callee.name="Date"][arguments.length=0]',
          message: 'Ask `world.now()`.',
        },
      ],
    },
  },
  {
    // The linter cannot see the types of components and template refs, and takes a default for a flag
    // as useless. vue-tsc checks these files.
    files: [
      '**/*.vue',
      'src/*.ts',
      'bench/floor/**/*.ts',
      'src/features/sign-in/firstStartConsent.ts',
      'src/engines/forms/fields/subassembly.ts',
    ],
    rules: {
      '@typescript-eslint/no-unsafe-argument': 'off',
      '@typescript-eslint/no-unsafe-assignment': 'off',
      '@typescript-eslint/no-unsafe-call': 'off',
      '@typescript-eslint/no-unsafe-return': 'off',
      '@typescript-eslint/no-useless-default-assignment': 'off',
    },
  },
  {
    // It is text for the form scripts' interpreter, and no module of the app.
    files: ['src/engines/forms/script/realm.js'],
    extends: [ts.configs.disableTypeChecked],
    languageOptions: { sourceType: 'script' },
  },
  {
    files: ['**/*.test.ts'],
    rules: { 'vue/one-component-per-file': 'off', 'vue/component-api-style': 'off' },
  },
)
