import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Slab, SlabKind, slabFields } from './slab'

type Written = ReturnType<typeof slabFields> & { product_flag: string }

export const slabsAddress = () => path`slab?active=true&entity=${session.text('ENTITY_ID')}`

const sameness = (slab: Written | Slab, { ids }: SlabKind) =>
  fingerprint([slab.percentage, slab.from, slab.to, slab.range, Reflect.get(slab, ids)])

async function findSlabs(written: Written, kind: SlabKind) {
  const slabs = listOf<Slab>(await $tenant.get(slabsAddress()))
  return slabs.filter((slab) => sameness(slab, kind) === sameness(written, kind))
}

/** Returns a function that saves a new row only once, even if it is retried or changed in between. */
export function slabWriter(kind: SlabKind) {
  const signed = () => ({ created_by: session.text('USER_ID') })
  return createOnce({
    find: (written: Written) => findSlabs(written, kind),
    // A second slab with the same values would change nothing, whoever created the first one.
    known: () => [],
    create: async (written) =>
      (
        await $tenant.post<{ data: Slab }>('/slab', {
          slab: { ...written, ...signed(), entity: session.text('ENTITY_ID') },
        })
      ).data.data,
    change: ({ id }, written) => $tenant.put(path`/slab/${id}`, { slab: { ...written, ...signed() } }),
  })
}
