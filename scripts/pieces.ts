import { fileURLToPath } from 'node:url'
import type { Rolldown } from 'vite'

type Context = Parameters<Exclude<Rolldown.CodeSplittingGroup['name'], string>>[1]

const SUBSYSTEM = /[\\/]src[\\/](?!kit|frame)(\w+)[\\/]/

/**
 * How the client is cut into files. Left alone, the build makes a file of everything that the same screens share, and a
 * screen loads a hundred of them. What a group takes is no longer there for the next one.
 */
export const pieces: Rolldown.CodeSplittingGroup[] = [
  named('sign-in', ['main.ts', 'frame/sign-in/LoginPage.vue', 'frame/sign-in/ForgotPassword.vue']),
  named('signed-in', ['routes.ts', 'frame/layout/Layout.vue']),
  { name: 'lists-and-fields', minShareCount: 50 },
  { name: 'controls', test: (id) => !SUBSYSTEM.test(id), minShareCount: 14 },
  ofSubsystems(5),
  ofSubsystems(2),
]

/** What so many screens share, in a few files for each subsystem; parts below 3 kB go along with their neighbours. */
function ofSubsystems(minShareCount: number): Rolldown.CodeSplittingGroup {
  return {
    debugName: 'subsystems',
    name: (id) => SUBSYSTEM.exec(id)?.[1] ?? 'controls',
    minShareCount,
    entriesAware: true,
    entriesAwareMergeThreshold: 3000,
  }
}

/** All that these files import, directly or not. */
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
