/*
 * Builds the lint settings for the client in `src` and the local back end in `backend`. A rule of
 * its own looks up the importing and the imported folder in `folders` and reports imports that go
 * up the list. The blocks at the end apply in order: where several match a file, the later options
 * of a rule replace the earlier ones, so an exception must stand below the rule it relaxes.
 */
import { dirname, relative, resolve, sep } from 'node:path'
import vue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'
import typescript from 'typescript-eslint'

/**
 * Shared by two blocks, because the options for `backend` replace the general ones and have to
 * repeat this pattern. It matches the bare package name, so a path such as `dayjs/plugin/utc` is
 * not caught.
 */
const ownDates = {
  regex: '^dayjs$',
  message: 'Import it from `kit/values/dates`, which reads dates by patterns.',
}

/** The folders of the client and of the local back end from the bottom up. Each may use those before it. */
const folders = {
  src: [
    'kit',
    'frame',
    'masters',
    'analytics',
    'approvals',
    'people',
    'late-work',
    'engagement',
    'helpdesk',
    'performance',
    'planning',
    'tasks',
    'liftcare',
    'inventory',
    'admin',
  ],
  backend: ['engine', 'tables', 'session', 'mechanisms', 'calls', 'seed', 'backend.ts'],
}

/** Rejects imports against the order of the folders, whether they are relative, start with "@/" or load later. */
const importOrder = {
  // Runs once for each linted file, so the file's own place is worked out here and `check` has
  // just the target left to find. A file outside `src` and `backend` has no entry in `folders`,
  // and `indexOf` would throw, so the rule must be switched on for these two alone.
  create(context) {
    const placeOf = (file) => relative(import.meta.dirname, file).split(sep)
    const [side, folder] = placeOf(context.filename)
    const order = folders[side]
    const level = order.indexOf(folder)

    function check({ source }) {
      // A file directly in `src` is not in the list, gets -1 and may import from any folder. An
      // export without `from` has no source, and a computed `import()` has no string to resolve.
      if (level < 0 || typeof source?.value !== 'string') return
      const text = source.value
      // A package name such as `vue` is resolved like a relative path, lands in the importing
      // file's own folder and so passes the check below.
      const file = text.startsWith('@/')
        ? resolve(import.meta.dirname, 'src', text.slice(2))
        : resolve(dirname(context.filename), text)
      const [toSide, to] = placeOf(file)
      // In `src`, `tasks` is at 11 and `admin` at 14, so `tasks` may not import `@/admin/x`, but
      // may import from `kit` at 0. The comparison with `.ts` finds `backend.ts` when it is
      // imported without its ending. Targets that are not listed give -1 and pass.
      if (toSide !== side || order.findIndex((name) => name === to || name === `${to}.ts`) <= level) return
      context.report({ node: source, message: `${side}/${folder} is below ${to}, so it cannot use it.` })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}

/** Spreading a literal has no use, and hides its members from the type check. */
const spreadLiteral = {
  selector:
    ':matches(SpreadElement, SpreadElement > TSAsExpression) > :matches(ObjectExpression, ArrayExpression)',
  message: 'Write the members themselves.',
}

/** Components are found by name only if a template uses them as tags. */
const namedComponent = {
  selector: 'VAttribute[key.argument.name="is"] Literal[value=/-/]',
  message: 'Import the component: its name alone draws nothing.',
}

/**
 * The `src` block lists `spreadLiteral` again, since its `no-restricted-syntax` replaces the
 * general one. Prettier's settings stay last, to switch off formatting rules that the sets above
 * turned on.
 */
export default typescript.config(
  { ignores: ['dist/', '.data/'] },
  ...typescript.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: typescript.parser } } },
  {
    rules: {
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/valid-v-slot': ['error', { allowModifiers: true }],
      'vue/require-default-prop': 'off',
      // Some names with underscores or capitals are shared by several screens.
      'vue/prop-name-casing': ['error', 'camelCase', { ignoreProps: ['/_/', '/^[A-Z]/'] }],
      'no-restricted-syntax': ['error', spreadLiteral],
      'vue/no-restricted-syntax': ['error', spreadLiteral, namedComponent],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.test.ts', 'src/kit/requests/log.ts'],
    rules: { 'no-console': ['error', { allow: ['info'] }] },
  },
  {
    files: ['src/**'],
    ignores: ['src/kit/requests/lazy-component.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        spreadLiteral,
        {
          selector: 'ImportSpecifier[imported.name="defineAsyncComponent"]',
          message: 'A `lazyComponent` also opens when the connection was lost for a while.',
        },
      ],
    },
  },
  {
    files: ['src/**', 'backend/**'],
    plugins: { client: { rules: { 'import-order': importOrder } } },
    rules: { 'client/import-order': 'error', 'no-restricted-imports': ['error', { patterns: [ownDates] }] },
  },
  { files: ['src/kit/values/dates.ts'], rules: { 'no-restricted-imports': 'off' } },
  {
    files: ['src/**/*.test.ts', 'backend/**/*.test.ts'],
    ignores: ['src/{kit,frame}/**'],
    rules: { 'client/import-order': 'off' },
  },
  {
    files: ['backend/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            { group: ['@/*', '**/src/**'], message: 'The back end shares nothing with the client.' },
            ownDates,
          ],
        },
      ],
    },
  },
  prettier,
)
