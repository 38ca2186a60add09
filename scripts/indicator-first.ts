import type { Plugin } from 'vite'

const STYLES = /\s*<link rel="stylesheet"[^>]*>/g

/** Moves the styles after the loading indicator: browsers draw nothing that follows unloaded styles. */
export const indicatorFirst = (): Plugin => ({
  name: 'indicator-first',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      const styles = html.match(STYLES) ?? []
      return html.replace(STYLES, '').replace(/\s*<\/body>/, (end) => styles.join('') + end)
    },
  },
})
