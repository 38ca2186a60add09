import vue from 'eslint-plugin-vue'
import prettier from 'eslint-config-prettier'
import typescript from 'typescript-eslint'

const ownDates = {
  regex: '^dayjs$',
  message: 'Import it from `kit/values/dates`, which reads dates by patterns.',
}

/** Forbids imports against the order of the layers, and the date library without its patterns. */
const keepOut = (files, group, message) => ({
  files,
  rules: {
    'no-restricted-imports': [
      'error',
      { patterns: group.length ? [{ group, message }, ownDates] : [ownDates] },
    ],
  },
})

/** The subsystems from the bottom up. Each may use those before it. */
const subsystems = [
  'masters',
  'analytics',
  'people',
  'late-work',
  'engagement',
  'helpdesk',
  'performance',
  'planning',
  'tasks',
  'approvals',
  'liftcare',
  'inventory',
  'admin',
]
const inside = (folders) => folders.map((folder) => `@/${folder}/*`)

/** The layers of the local back end from the bottom up. Each may use those before it. */
const layers = ['engine', 'tables', 'session', 'mechanisms', 'calls', 'seed']
const client = ['@/*', '**/src/**']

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
  keepOut(
    ['src/kit/**'],
    ['@/frame/*', ...inside(subsystems)],
    'The kit knows nothing of the frame or the business.',
  ),
  { files: ['src/kit/values/dates.ts'], rules: { 'no-restricted-imports': 'off' } },
  keepOut(
    ['src/frame/**'],
    inside(subsystems),
    'The frame does not know the subsystems; only routes.ts lists them.',
  ),
  ...subsystems.map((folder, level) => ({
    ...keepOut(
      [`src/${folder}/**`],
      inside(subsystems.slice(level + 1)),
      'Each subsystem uses only those below it.',
    ),
    ignores: ['**/*.test.ts'],
  })),
  keepOut(['backend/**'], client, 'The back end shares nothing with the client.'),
  ...layers.map((layer, level) => {
    const above = [...layers.slice(level + 1), 'backend'].flatMap((name) => [`**/${name}`, `**/${name}/**`])
    return {
      ...keepOut([`backend/${layer}/**`], [...client, ...above], 'Each layer uses only those below it.'),
      ignores: ['**/*.test.ts'],
    }
  }),
  prettier,
)
