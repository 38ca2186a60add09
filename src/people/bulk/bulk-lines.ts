import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { toId, toIds, type Id } from '@/kit/values/ids'

/** An employee in the bulk edit. Fields that have no input are sent back unchanged. */
export interface BulkLine {
  id: Id
  name: string
  branch: Id | null
  department: Id | null
  subdepartment: Id | null
  designation: Id | null
  channel: Id[]
  sub_channels: Id[]
  region: Id[]
  category: Id | null
  reporting_to: Id | null
  appraisers: number | null
  reviewer: Id | null
  effectivefrom: string | null
}

export const bulkLine = (row: BulkLine): BulkLine => ({
  ...row,
  branch: toId(row.branch),
  department: toId(row.department),
  subdepartment: toId(row.subdepartment),
  designation: toId(row.designation),
  category: toId(row.category),
  channel: toIds(row.channel),
  sub_channels: toIds(row.sub_channels),
})

/** Builds the request from the edited lines. `read` holds the saved row for each of them. */
export const bulkBody = (lines: readonly BulkLine[], read: readonly BulkLine[], updated_by: string) =>
  lines.map((edited, place) => {
    const line = restoreBlanks(edited, bulkLine(read[place]!), read[place]!)
    return {
      id: line.id,
      branch_id: line.branch,
      department_id: line.department,
      subdepartment_id: line.subdepartment,
      designation_id: line.designation,
      channel: line.channel,
      sub_channels: line.sub_channels,
      region: line.region,
      category_id: line.category,
      reporting_to: line.reporting_to,
      appraisers: line.appraisers,
      reviewer: line.reviewer,
      effectivefrom: line.effectivefrom,
      updated_by,
    }
  })
