import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const RULE = /^ *(?:\.v-locale--is-... )?\.([\w-]+)[^{}]*\{[^{}]*\}\n/gm
/** Matches classes whose names the control kit builds from the props of a control. */
const BUILT = /^(elevation|rounded|border)(-[a-z]+)?(-\w+)?$/

/** Removes all unused utility classes of the control kit, which has some two thousand. */
export const usedUtilities = (): Plugin => ({
  name: 'used-utilities',
  apply: 'build',
  enforce: 'pre',
  transform(code, id) {
    if (!/vuetify[\\/]lib[\\/]styles[\\/]utilities\.css/.test(id)) return
    const kit = join(dirname(id), '..', 'components')
    const named = new Set([...wordsIn(fileURLToPath(new URL('../src', import.meta.url))), ...wordsIn(kit)])
    return {
      code: code.replace(RULE, (rule, name: string) => (named.has(name) || BUILT.test(name) ? rule : '')),
      map: null,
    }
  },
})

const wordsIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(vue|ts|js)$/.test(file))
    .flatMap((file) => readFileSync(join(folder, file), 'utf8').match(/[\w-]+/g) ?? [])
