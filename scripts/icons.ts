import * as icons from '@mdi/js'
import type { Plugin } from 'vite'

const IMPORT = /import\s*\{([^}]*)\}\s*from\s*['"]@mdi\/js['"];?/g
const PREFIX = '\0icon:'

/**
 * Gives every icon a module of its own, so that it is loaded with the screens that show it. As one module the
 * icons of the whole client would be part of the first page.
 */
export const separateIcons = (): Plugin => ({
  name: 'separate-icons',
  apply: 'build',
  enforce: 'post',
  resolveId: (id) => (id.startsWith('icon:') ? `\0${id}` : undefined),
  load: (id) =>
    id.startsWith(PREFIX)
      ? `export default ${JSON.stringify(icons[id.slice(PREFIX.length) as keyof typeof icons])}`
      : undefined,
  transform(code) {
    if (!code.includes('@mdi/js')) return
    return {
      code: code.replace(IMPORT, (_, names: string) =>
        names
          .split(',')
          .map((name) => name.trim())
          .filter(Boolean)
          .map((name) => {
            const [icon, local = icon] = name.split(/\s+as\s+/)
            return `import ${local} from 'icon:${icon}';`
          })
          .join(''),
      ),
      map: null,
    }
  },
})
