import { lazyComponent } from '@/kit/requests/lazy-component'

type Forms = typeof import('../../masters/lift-classes')

/** Returns the form that adds a missing option for the technical data. It is loaded when it is opened. */
export const classForm = (name: Extract<keyof Forms, `${string}Add`>) =>
  lazyComponent(async () => (await import('../../masters/lift-classes'))[name])
