/*
 * Defines the fields of a service category as the form holds them and as they are stored, and
 * converts the stored ones. Empty stored values become form defaults.
 */
import type { Id } from '@/kit/values/ids'

/** The fields of the form for a service category. */
export interface CategoryForm {
  name: string
  description: string
  department_id: Id | null
  tbl_kpi_additions_id: Id[]
}

export interface StoredCategory {
  name: string | null
  description: string | null
  department: Id | null
  tbl_kpi_additions_id: Id[] | null
}

export const newCategory = (): CategoryForm => ({
  name: '',
  description: '',
  department_id: null,
  tbl_kpi_additions_id: [],
})

/**
 * The department changes its name from `department` to `department_id`, and a 0 becomes null.
 */
export const categoryForm = (stored: StoredCategory): CategoryForm => ({
  name: stored.name ?? '',
  description: stored.description ?? '',
  department_id: stored.department || null,
  tbl_kpi_additions_id: stored.tbl_kpi_additions_id || [],
})
