import { isPlatformOwner, session } from '@/frame/session/session'

/** Who looks at the library: the platform owner, who keeps it, or somebody of a tenant, who takes over from it. */
export interface Viewer {
  isOwner: boolean
  /** A user of the owner whose templates are approved as they are added, and who decides on those of others. */
  isAdministrator: boolean
  /** "admin", or the prefix of the tenant. */
  domain: string
}

export const viewer = (): Viewer => ({
  isOwner: isPlatformOwner(),
  isAdministrator: session.text('USER_TYPES') === 'ADMIN',
  domain: session.text('domain'),
})
