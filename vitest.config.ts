import { defineConfig, mergeConfig } from 'vitest/config'
import base from './vite.config'

export default mergeConfig(
  base,
  defineConfig({
    test: {
      environment: 'happy-dom',
      environmentOptions: { happyDOM: { url: 'http://acme.localhost/' } },
      include: ['{src,backend,test,scripts}/**/*.test.ts'],
      setupFiles: ['test/setup.ts'],
      env: { VITE_ENVIRONMENT: 'local', VITE_LIST_SERVICE_ORIGIN: 'http://localhost:4001' },
      css: false,
      // One module graph a worker: the control kit is loaded once, not once a file.
      isolate: false,
      pool: 'threads',
      server: { deps: { inline: ['vuetify'] } },
    },
  }),
)
