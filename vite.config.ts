import { fileURLToPath } from 'node:url'
import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import vuetify from 'vite-plugin-vuetify'
import { separateIcons } from './scripts/icons.ts'
import { pieces } from './scripts/pieces.ts'
import { pushWorker } from './scripts/push-worker.ts'
import { signFirst } from './scripts/sign-first.ts'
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
    signFirst(),
    pushWorker(),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { CLIENT_VERSION: JSON.stringify(version) },
  // Clients built for the tests are put into .data/; they must not reload the page of somebody at work.
  server: { allowedHosts: ['.localhost'], watch: { ignored: ['**/.data/**'] } },
  preview: { allowedHosts: ['.localhost'] },
  // A scan for dependencies sees neither what templates name nor what an action loads; found late, they reload the page.
  optimizeDeps: { include: ['vuetify/components/*', 'vuetify/directives', 'pdfmake/build/pdfmake'] },
  build: {
    target: 'es2022',
    // What writes PDF files is one file of that size; it loads with the first document.
    chunkSizeWarningLimit: 850,
    rolldownOptions: {
      output: {
        codeSplitting: { groups: pieces },
        // Shared files are named after all that share them; every page carries the names of all files.
        chunkFileNames: ({ name }) => `assets/${name.split('~')[0]}-[hash].js`,
      },
    },
  },
})
