import * as icons from '@mdi/js'
import type { Plugin } from 'vite'

const IMPORT = /import\s*\{([^}]*)\}\s*from\s*['"]@mdi\/js['"];?/g

/**
 * Puts each icon into the code that uses it. As one module, the icons of the whole client would load with the
 * first page. As separate modules, they would link screens that share nothing else.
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
