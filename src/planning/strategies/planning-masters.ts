import { organisationMaster, othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { column, form, text, type Report, type StoredRecord } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import type { MasterScreens } from '@/frame/masters/master-screens'
import { planningScreens } from './screens'

interface Words extends MasterScreens {
  title: string
  one: string
  /** The master in its own texts. */
  word: string
  table: string
  /** A record in a body; its look-up of names is called after it as well. */
  wrapper: string
  report: Report
}

/** What strategies are sorted by: a list of names that their form adds to. */
function planningMaster({ title, one, word, table, wrapper, code, places, report }: Words) {
  const fields = [text('name', word, { placeholder: `Enter ${word}`, required: `${word} is required` })]
  const taken = `${word} Already Exist`
  return organisationMaster({
    title,
    one,
    table,
    wrapper,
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
      // The answer carries the new id at its top.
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
    upload: { headings: ['Name'], taken, done: `${title} uploaded successfully` },
  })
}

/** The id of what was saved, and word that the form is done; on some pages nobody waits for the latter. */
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
