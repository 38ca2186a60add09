import type { Plugin } from 'vite'

const STYLES = /\s*<link rel="stylesheet"[^>]*>/g

/** Puts the styles behind the waiting sign: a browser draws nothing that stands after styles it is still loading. */
export const signFirst = (): Plugin => ({
  name: 'sign-first',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const styles = html.match(STYLES) ?? []
      return html.replace(STYLES, '').replace(/\s*<\/body>/, (end) => styles.join('') + end)
    },
  },
})
