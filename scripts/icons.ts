import * as icons from '@mdi/js'
import type { Plugin } from 'vite'

const IMPORT = /import\s*\{([^}]*)\}\s*from\s*['"]@mdi\/js['"];?/g

/**
 * Writes each icon where it is used. As one module the icons of the whole client would be part of the first page, and as
 * modules of their own they would tie screens together that share nothing else.
 */
export const separateIcons = (): Plugin => ({
  name: 'separate-icons',
  apply: 'build',
  enforce: 'post',
  transform(code) {
    if (!code.includes('@mdi/js')) return
    return {
      code: code.replace(IMPORT, (_, names: string) =>
        names
          .split(',')
          .map((name) => name.trim())
          .filter(Boolean)
          .map((name) => {
            const [icon = '', local = icon] = name.split(/\s+as\s+/)
            return `const ${local} = ${JSON.stringify(icons[icon as keyof typeof icons])};`
          })
          .join(''),
      ),
      map: null,
    }
  },
})
