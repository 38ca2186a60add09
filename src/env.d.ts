/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined
}

/** The client's version, taken from package.json at build time. */
declare const CLIENT_VERSION: string
