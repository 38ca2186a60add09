/*
 * Builds the lists of processes and KPI roles from one function, along with a quick-add form for
 * each. The two differ in their wording and in how strictly names are compared.
 */
import { column, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { path } from '@/kit/requests/path'
import { platformForm, platformMaster, unique } from './platform-master'
import { libraryScreens } from './screens'

/** Defines a list that templates are filtered by. These lists have no page of their own. */
function libraryList(
  names: { title: string; one: string; table: string; heading: string },
  said: { taken: string; updated: string },
  options?: { exact: boolean },
) {
  // The heading is used just for the forms. The other names go into the master as they are.
  const { heading, ...master } = names
  const entered = {
    fields: [text('name', 'Name', { placeholder: 'Name' })],
    // The form can be submitted even when empty, and `lacks` then answers with its message.
    ready: () => true,
    lacks: ({ name }: { name: string }) => (name.trim() ? null : 'Please fill all the Fields!'),
    ...unique(path`${master.table}?active=true`, options),
    taken: said.taken,
  }
  return platformMaster({
    ...master,
    activityFallback: true,
    ...libraryScreens,
    columns: [column('Name', 'name')],
    add: platformForm({ ...entered, heading: `Add ${heading}`, report: idOr('saved', 'closed') }),
    edit: platformForm({ ...entered, heading: `Edit ${heading}`, success: said.updated }),
  })
}

/**
 * With `exact`, names are only trimmed before comparing, so "Audit" and "audit" can both exist.
 */
export const process = libraryList(
  { title: 'Processes', one: 'process', table: 'process', heading: 'Process' },
  { taken: 'Process name exists!', updated: 'Process updated successfully!' },
  { exact: true },
)

/**
 * Without options, names are compared by `comparable`, as for industries.
 */
export const kpiRole = libraryList(
  { title: 'KPI roles', one: 'KPI role', table: 'kpiroles', heading: 'KPI Role' },
  { taken: 'Kpiroles name exists!', updated: 'Kpiroles updated successfully!' },
)

export const ProcessAdd = quickAddForm(process)
export const KpiRoleAdd = quickAddForm(kpiRole)
