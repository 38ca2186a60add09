import { isPlatformOwner, session } from '@/frame/session/session'

/** The user of the template library. The platform owner manages it, and tenants adopt templates from it. */
export interface Viewer {
  isOwner: boolean
  /** Whether the user is an administrator. Those of the platform owner approve templates. */
  isAdministrator: boolean
  /** "admin" for the platform owner, otherwise the tenant's sub-domain. */
  domain: string
}

export const viewer = (): Viewer => ({
  isOwner: isPlatformOwner(),
  isAdministrator: session.text('USER_TYPES') === 'ADMIN',
  domain: session.text('domain'),
})
