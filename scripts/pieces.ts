import { fileURLToPath } from 'node:url'
import type { Rolldown } from 'vite'

type Context = Parameters<Exclude<Rolldown.CodeSplittingGroup['name'], string>>[1]

/** Matches subsystems. Approvals have their own groups below, like the kit and the frame. */
const SUBSYSTEM = /[\\/]src[\\/](?!kit|frame|approvals)([\w-]+)[\\/]/
const CONTROL = /vuetify[\\/]lib[\\/]components[\\/](\w+)/
/** Matches the modules that work cards use, including those for filling in forms and attaching files. */
const CARDS = /CardFrame|on-return|ViewSwitch|kit[\\/]answers[\\/](?!Answer(Page|Lines|Field))/
/** Matches shared modules that are too small for a separate file. */
const LITTLE = new RegExp(
  [
    'lifts/amc-status',
    'schedules/terms',
    'contracts/purpose',
    'lists/column-choice',
    'places/(device-position|position-address)',
    'requests/lost-responses',
    'session/(origin|own-roles)',
    'values/(switches|time-of-day)',
  ]
    .join('|')
    .replaceAll('/', '[\\\\/]'),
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
  { name: 'lists-and-fields', test: (id) => !SUBSYSTEM.test(id), minShareCount: 34 },
  // The pages that need this module of lift care all have approvals, too.
  { name: 'approvals', test: /src[\\/](approvals|liftcare[\\/]schedules[\\/]days)/, minShareCount: 2 },
  { name: 'cards', test: CARDS, minShareCount: 2 },
  { debugName: 'controls', name: (id) => CONTROL.exec(id)?.[1], minShareCount: 2 },
  ofSubsystems(5),
  ofSubsystems(2),
]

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
        files.map((file) => fileURLToPath(new URL(`../src/${file}`, import.meta.url))),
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
