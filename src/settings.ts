// The settings from the build. All other files get them from here.

export interface BuildSettings {
  environment: string
  productionOrigin: string
  productionAnalyticsOrigin: string
  developmentOrigin: string
  developmentAnalyticsOrigin: string
  lanHost: string
  contentOrigin: string
}

export interface Addresses {
  /** The origin of the server with a slash at the end. `$http` builds its addresses on it. */
  bareOrigin: string
  tenantApi: string
  platformApi: string
  apiurl: string
  $imgurl: string
  $imgurl_original: string
  /** Empty if the environment has no analytics service. Its calls then stay relative to the page. */
  analyticsBase: string
}

const LOCAL_PORT = 4001

/** Returns the addresses for the chosen environment. */
export function resolveAddresses(settings: BuildSettings): Addresses {
  const { origin, analytics } = originsOf(settings)
  return {
    bareOrigin: `${origin}/`,
    tenantApi: `${origin}/tapi`,
    platformApi: `${origin}/api`,
    apiurl: `${origin}/api/`,
    $imgurl: `${origin}/uploads/`,
    $imgurl_original: `${withoutSlash(settings.contentOrigin)}/compliance/uploads/original_`,
    analyticsBase: analytics ? `${analytics}/api/` : '',
  }
}

function originsOf(settings: BuildSettings): { origin: string; analytics?: string } {
  switch (settings.environment.trim().toLowerCase()) {
    case 'production':
      return {
        origin: withoutSlash(settings.productionOrigin),
        analytics: withoutSlash(settings.productionAnalyticsOrigin),
      }
    case 'development':
      return {
        origin: withoutSlash(settings.developmentOrigin),
        analytics: withoutSlash(settings.developmentAnalyticsOrigin),
      }
    case 'lan':
      return { origin: `http://${settings.lanHost}:${LOCAL_PORT}` }
    case 'lan_secure':
      return { origin: `https://${settings.lanHost}:${LOCAL_PORT}` }
    default:
      return { origin: `http://localhost:${LOCAL_PORT}` }
  }
}

const withoutSlash = (address: string) => address.replace(/\/+$/, '')

const env = import.meta.env

export const addresses = resolveAddresses({
  environment: env.VITE_ENVIRONMENT || 'production',
  productionOrigin: env.VITE_PRODUCTION_ORIGIN ?? '',
  productionAnalyticsOrigin: env.VITE_PRODUCTION_ANALYTICS_ORIGIN ?? '',
  developmentOrigin: env.VITE_DEVELOPMENT_ORIGIN ?? '',
  developmentAnalyticsOrigin: env.VITE_DEVELOPMENT_ANALYTICS_ORIGIN ?? '',
  lanHost: env.VITE_LAN_HOST ?? '',
  contentOrigin: env.VITE_CONTENT_ORIGIN ?? '',
})

/** The origin of the public service that lists states and cities. */
export const listServiceOrigin = withoutSlash(env.VITE_LIST_SERVICE_ORIGIN ?? '')

/**
 * The address of a public list of countries with `name` and `code`. By default, the list service is asked for
 * it, as with the local back end.
 */
export const countryList = env.VITE_COUNTRY_LIST || `${listServiceOrigin}/country_list`

/**
 * The origin of the maps service. By default, it is the same as for the lists, as with the local back end.
 */
export const mapsOrigin = withoutSlash(env.VITE_MAPS_ORIGIN ?? env.VITE_LIST_SERVICE_ORIGIN ?? '')

/** The address of the analytics product, or empty if there is none. */
export const analyticsApp = env.VITE_ANALYTICS_APP ?? ''

/** Shown for items whose picture is missing or cannot be loaded. */
export const missingPicture = env.VITE_MISSING_PICTURE || '/no-picture.svg'

/** Without a key, the client suggests no addresses. */
export const mapsKey = env.VITE_MAPS_KEY ?? ''

/** Without a project, there are no push messages. */
export const pushSettings = {
  apiKey: env.VITE_PUSH_API_KEY ?? '',
  authDomain: env.VITE_PUSH_AUTH_DOMAIN ?? '',
  storageBucket: env.VITE_PUSH_STORAGE_BUCKET ?? '',
  projectId: env.VITE_PUSH_PROJECT_ID ?? '',
  messagingSenderId: env.VITE_PUSH_SENDER_ID ?? '',
  appId: env.VITE_PUSH_APP_ID ?? '',
  measurementId: env.VITE_PUSH_MEASUREMENT_ID ?? '',
  publicKey: env.VITE_PUSH_PUBLIC_KEY ?? '',
  clientAddress: env.VITE_CLIENT_ADDRESS ?? '',
}
