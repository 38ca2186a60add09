import { region } from './definitions/region'
import { quickAddForm } from './engine/quick-add'

/** The add forms that other subsystems show beside their pick lists, under the names by which they are known. */
export const RegionAdd = quickAddForm(region)
