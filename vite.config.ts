import { fileURLToPath } from 'node:url'
import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import vuetify from 'vite-plugin-vuetify'
import { separateIcons } from './scripts/icons.ts'
import { pieces } from './scripts/pieces.ts'
import { pushWorker } from './scripts/push-worker.ts'
import { indicatorFirst } from './scripts/indicator-first.ts'
import { usedUtilities } from './scripts/used-utilities.ts'

const { version } = JSON.parse(readFileSync(new URL('package.json', import.meta.url), 'utf8')) as {
  version: string
}

export default defineConfig({
  plugins: [
    vue(),
    vuetify({ autoImport: true }),
    separateIcons(),
    usedUtilities(),
    indicatorFirst(),
    pushWorker(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { CLIENT_VERSION: JSON.stringify(version) },
  // Tests build clients into .data/, which must not reload the page of a developer.
  server: { allowedHosts: ['.localhost'], watch: { ignored: ['**/.data/**'] } },
  preview: { allowedHosts: ['.localhost'] },
  // Vite does not find what only templates name or an action loads. Finding it later would reload the page.
  optimizeDeps: { include: ['vuetify/components/*', 'vuetify/directives', 'pdfmake/build/pdfmake'] },
  build: {
    target: 'es2022',
    // The library that writes PDF files is one file of this size. It loads with the first document.
    chunkSizeWarningLimit: 850,
    rolldownOptions: {
      output: {
        codeSplitting: { groups: pieces },
        // By default, a shared file is named after everything that shares it, and every page lists all names.
        chunkFileNames: ({ name }) => `assets/${name.split('~')[0]}-[hash].js`,
      },
    },
  },
})
