/*
 * Builds the add forms of ten masters by passing each definition to the same factory, so a form's
 * behaviour is decided by its definition and by the factory, not here.
 */
import { branch } from './definitions/branch'
import { category } from './definitions/category'
import { channel } from './definitions/channel'
import { department } from './definitions/department'
import { designation } from './definitions/designation'
import { division } from './definitions/division'
import { kpiType } from './definitions/kpi-type'
import { region } from './definitions/region'
import { subchannel } from './definitions/subchannel'
import { uom } from './definitions/uom'
import { quickAddForm } from './engine/quick-add'

/** The add forms that other subsystems show beside their pick lists, under the names by which they are known. */
export const BranchAdd = quickAddForm(branch)
/**
 * The export names follow no single pattern: this one, like those for designations, channels and
 * divisions, has no "Add" at its end. Importers use these exact spellings, so making them uniform
 * breaks every import of a renamed form.
 */
export const Department = quickAddForm(department)
export const Designation = quickAddForm(designation)
export const KpiTypeAdd = quickAddForm(kpiType)
export const UomAdd = quickAddForm(uom)
export const RegionAdd = quickAddForm(region)
export const CategoryAdd = quickAddForm(category)
export const Channel = quickAddForm(channel)
export const SubchannelAdd = quickAddForm(subchannel)
export const Division = quickAddForm(division)
