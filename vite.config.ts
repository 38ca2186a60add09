import { fileURLToPath } from 'node:url'
import { readFileSync } from 'node:fs'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import vuetify from 'vite-plugin-vuetify'
import { separateIcons } from './scripts/icons.ts'
import { pushWorker } from './scripts/push-worker.ts'

const { version } = JSON.parse(readFileSync(new URL('package.json', import.meta.url), 'utf8')) as {
  version: string
}

export default defineConfig({
  plugins: [vue(), vuetify({ autoImport: true }), separateIcons(), pushWorker()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  define: { CLIENT_VERSION: JSON.stringify(version) },
  // Clients built for the tests are put into .data/; they must not reload the page of somebody at work.
  server: { allowedHosts: ['.localhost'], watch: { ignored: ['**/.data/**'] } },
  preview: { allowedHosts: ['.localhost'] },
  // The control kit is imported by what templates name, which a scan for dependencies does not see.
  optimizeDeps: { include: ['vuetify/components/*'] },
  build: { target: 'es2022' },
})
