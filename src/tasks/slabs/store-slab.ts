/*
 * Creates slabs on the tenant without storing the same one twice. The writer posts a row through
 * createOnce, which can look for an equal slab with findSlab, and updates the record if it already
 * existed.
 */
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { essence } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Slab, SlabKind, slabFields } from './slab'

type Written = ReturnType<typeof slabFields> & { product_flag: string }

export const slabsAddress = () => path`slab?active=true&entity=${session.text('ENTITY_ID')}`

/**
 * Leaves out slab_flag and range_flag, so slabs that differ only in these count as the same.
 */
const sameness = (slab: Written | Slab, { ids }: SlabKind) =>
  essence([slab.percentage, slab.from, slab.to, slab.range, Reflect.get(slab, ids), slab.product_flag])

/**
 * Reads the active slabs of the entity afresh and returns the first match, or undefined.
 */
async function findSlab(written: Written, kind: SlabKind) {
  const slabs = listOf<Slab>(await $tenant.get(slabsAddress()))
  return slabs.find((slab) => sameness(slab, kind) === sameness(written, kind))
}

/** Stores one new row, once, however often it is tried and whatever is changed in between. */
export function slabWriter(kind: SlabKind) {
  const signed = () => ({ created_by: session.text('USER_ID') })
  const create = createOnce(
    (written) => findSlab(written, kind),
    async (written: Written) =>
      (
        await $tenant.post<{ data: Slab }>('/slab', {
          slab: { ...written, ...signed(), entity: session.text('ENTITY_ID') },
        })
      ).data.data,
  )
  return async (written: Written) => {
    const { record, isNew } = await create(written)
    // A record that already existed may hold older values, so the current ones are written over
    // it.
    if (!isNew) await $tenant.put(path`/slab/${record.id}`, { slab: { ...written, ...signed() } })
  }
}
