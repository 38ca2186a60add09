import { lazyComponent } from '@/kit/requests/lazy-component'

type Forms = typeof import('../../masters/lift-classes')

/** The form that adds a missing entry to one of the lists of technical data; it is loaded when it is opened. */
export const classForm = (name: Extract<keyof Forms, `${string}Add`>) =>
  lazyComponent(async () => (await import('../../masters/lift-classes'))[name])
