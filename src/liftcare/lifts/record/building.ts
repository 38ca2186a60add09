import type { Id } from '@/kit/values/ids'
import type { BuildingAddress } from './address-lines'

/** A building of the lift's customer. Here, `area` is an id. */
export type Building = Omit<BuildingAddress, 'area'> & { id: Id; buildingname: string; area: Id | null }

export interface BuildingBlock {
  id: Id
  block_wing: string
  /** The codes of the lifts in this block. */
  lift_code?: string | string[] | null
}
