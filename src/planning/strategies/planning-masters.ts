import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { column, form, text, type Report, type StoredRecord } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import type { MasterScreens } from '@/frame/masters/master-screens'
import { planningScreens } from './screens'

interface Words extends MasterScreens {
  title: string
  one: string
  /** The name of a record in headings and messages. */
  word: string
  table: string
  /** The key for a record in a body. The address that checks names contains it, too. */
  wrapper: string
  report: Report
}

/** Defines a master that groups strategies. The strategy form can add records to it. */
function planningMaster({ title, one, word, table, wrapper, code, places, report }: Words) {
  const fields = [text('name', word, { placeholder: `Enter ${word}`, required: `${word} is required` })]
  const taken = `${word} Already Exist`
  return organisationMaster({
    title,
    one,
    table,
    wrapper,
    activityFallback: true,
    code,
    places,
    columns: [column('Name', 'name')],
    changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'toast' },
    export: { file: title, columns: [column('Name', 'name')] },
    add: form({
      heading: `Add ${word}`,
      fields,
      check: sameName(`validate_${wrapper}`),
      taken,
      record: ({ name }, { entity, user }) => ({ name, active: true, entity, created_by: user }),
      // The response has the new id next to `data`.
      stored: ({ id, data }) => (id ? { id } : (data ?? null)) as StoredRecord | null,
      stepsBack: 'after cancelling',
      staysFilled: false,
      report,
    }),
    edit: form({
      heading: `Edit ${word}`,
      fields,
      check: othersOfSameName(`validate_${wrapper}`),
      taken,
      record: ({ name }, { user }) => ({ name, updated_by: user }),
      stepsBack: 'after cancelling',
    }),
    upload: {
      columns: [{ heading: 'Name', field: 'name', required: true }],
      taken,
      done: `${title} uploaded successfully`,
    },
  })
}

/** Reports the id of the new record, or `closed` if there is none. Adds `closeDialog`, except on one page. */
const reports =
  (saved: string, closed: string, quietOn = ''): Report =>
  (record, page, isSaved) => {
    const done = page === quietOn ? [] : [['closeDialog'] as const]
    if (!isSaved) return [...done, [closed]]
    return [record ? [saved, record.id] : [closed], ...done]
  }

export const objective = planningMaster({
  title: 'Objectives',
  one: 'objective',
  word: 'Objective',
  table: 'objectives',
  wrapper: 'objective',
  ...planningScreens.objective,
  report: reports('ObjSaved', 'closeObj'),
})

export const strategyGroup = planningMaster({
  title: 'Strategy groups',
  one: 'strategy group',
  word: 'Strategy',
  table: 'strategys',
  wrapper: 'strategy',
  ...planningScreens.strategyGroup,
  report: reports('StrgySaved', 'closeStrgy', '/business_plan'),
})

export const Objective = quickAddForm(objective)
export const Strategy = quickAddForm(strategyGroup)
