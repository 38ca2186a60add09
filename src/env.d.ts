/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly [setting: `VITE_${string}`]: string | undefined
}

/** Version of the client, taken from package.json when it is built. */
declare const CLIENT_VERSION: string
