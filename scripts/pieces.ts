import { fileURLToPath } from 'node:url'
import { normalizePath, type Rolldown } from 'vite'

type Context = Parameters<Exclude<Rolldown.CodeSplittingGroup['name'], string>>[1]

/** Matches subsystems. Approvals have their own groups below, like the kit and the frame. */
const SUBSYSTEM = /[\\/]src[\\/](?!kit|frame|approvals)([\w-]+)[\\/]/
const CONTROL = /vuetify[\\/]lib[\\/]components[\\/](\w+)/
/** Matches the modules that work cards use, including those for filling in forms and attaching files. */
const CARDS = /CardFrame|on-return|ViewSwitch|kit[\\/]answers[\\/](?!Answer(Page|Lines|Field))/
/** Shared modules that are too small for files of their own. Those in the first list are on most screens. */
const LITTLE = modules(
  'approvals/after-decision',
  'lifts/amc-status',
  'schedules/terms',
  'contracts/purpose',
  'lists/column-choice',
  'requests/lost-responses',
  'session/(origin|own-roles)',
  'values/(switches|time-of-day)',
)
const OF_FORMS = modules(
  'dialogs/PageDialog',
  'fields/TimeField',
  'lists/RolesMissing',
  'masters/(write-record|use-is-page|given)',
  'people/(former|team|use-team)',
  'places/(distance|places|countries)',
  'requests/(record-or-row|read-once)',
)
const OF_CUSTOMERS = modules(
  'address/(address|current-areas)',
  'liftcare/answered',
  'customers/(customer|approved-customers)',
  'definitions/division',
  'lifts/(caller|record/lift-age)',
)
/** Without this group, the employee form would also load the code that inactivates accounts. */
const OF_EMPLOYEES = modules('people/open-ratings', 'people/reporting/(people|reporting-line)')
const OF_CONTRACTS = modules(
  'contracts/(lifts-under|stored-contract)',
  'demerge/stored-demerges',
  'records/overtaken',
  'write/quoted-lifts',
)

/**
 * How the client is split into files. By default, the build makes one for each set of screens that share
 * code, and a screen loads a hundred files. A module goes into the first group that matches.
 */
export const pieces: Rolldown.CodeSplittingGroup[] = [
  named('sign-in', ['main.ts', 'frame/sign-in/LoginPage.vue', 'frame/sign-in/ForgotPassword.vue']),
  named('signed-in', [
    'routes.ts',
    'frame/layout/Layout.vue',
    // Most pages of lift care need these.
    'approvals/ask-approvers.ts',
    'approvals/decide.ts',
  ]),
  { name: 'lists-and-fields', test: LITTLE },
  { name: 'lists-and-fields', test: (id) => !SUBSYSTEM.test(id), minShareCount: 36 },
  // The pages that need this module of lift care all have approvals, too.
  { name: 'approvals', test: /src[\\/](approvals|liftcare[\\/]schedules[\\/]days)/, minShareCount: 2 },
  { name: 'cards', test: CARDS, minShareCount: 2 },
  { name: 'forms', test: OF_FORMS, minShareCount: 2 },
  { name: 'customers', test: OF_CUSTOMERS, minShareCount: 2 },
  { name: 'contracts', test: OF_CONTRACTS, minShareCount: 2 },
  { name: 'employees', test: OF_EMPLOYEES, minShareCount: 2 },
  { debugName: 'controls', name: (id) => CONTROL.exec(id)?.[1], minShareCount: 2 },
  ofSubsystems(5),
  ofSubsystems(2),
]

/** Returns a pattern that matches modules by the ends of their paths. */
function modules(...paths: string[]): RegExp {
  return new RegExp(`/(${paths.join('|')})[.]`.replaceAll('/', '[\\\\/]'))
}

/** Puts code that several screens share into a few files per subsystem. Parts below 2 kB are merged. */
function ofSubsystems(minShareCount: number): Rolldown.CodeSplittingGroup {
  return {
    debugName: 'subsystems',
    name: (id) => SUBSYSTEM.exec(id)?.[1] ?? 'blocks',
    minShareCount,
    entriesAware: true,
    entriesAwareMergeThreshold: 2000,
  }
}

/** Returns a group with everything that these files import, directly or indirectly. */
function named(name: string, files: string[]): Rolldown.CodeSplittingGroup {
  let found: Set<string> | undefined
  return {
    debugName: name,
    name(id, context) {
      found ??= importedBy(
        files.map((file) => normalizePath(fileURLToPath(new URL(`../src/${file}`, import.meta.url)))),
        context,
      )
      return found.has(id) ? name : null
    },
  }
}

function importedBy(files: string[], context: Context): Set<string> {
  const found = new Set(files)
  for (const file of found) for (const id of context.getModuleInfo(file)?.importedIds ?? []) found.add(id)
  return found
}
