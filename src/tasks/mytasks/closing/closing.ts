import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain, takeBackOffer, type Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isClosed, type ClosingStatus } from '../../plan/occurrence'
import { classOfTask, type TaskClass } from '../due-class'
import type { Surroundings } from '../items/surroundings'
import { notesStored } from '../items/notes'
import { expectClosable, listedWork, lookAgain, mayBeClosed, storeClosing } from '../items/stored-work'
import { nameOfItem, type TaskItem } from '../items/task-item'
import { getDifference, scoreOf, type Slab } from '../slab-score'
import { clearTriggers, readDefinition, type Definition } from './definition'
import { followingWork, nextPoster, type NewOccurrence } from './post-next'
import { forgetUnfinished, noteUnfinished } from './unfinished'

/** What differs where work is closed. */
export interface ClosingHost {
  /** The score by the slabs of the checklist is stored. */
  scores: boolean
  /** The analytics service gets the new report rows. */
  reports: boolean
  /** The next occurrence is made, with its escalations. */
  continues: boolean
  /** The comment is kept as soon as the work is to be closed, whatever becomes of that. */
  commentsFirst: boolean
  /** Says at the end what has been done, and waits for an answer; "last" where no next date follows. */
  tells: 'always' | 'last' | 'never'
  /** People whom the scenario leaves out of its mails send one all the same. */
  mailsFromEverybody: boolean
  /** What the button for files says there. */
  uploadText?: string
}

export const closingHosts = {
  pane: {
    scores: true,
    reports: false,
    continues: true,
    commentsFirst: false,
    tells: 'never',
    mailsFromEverybody: false,
  },
  landing: {
    scores: true,
    reports: false,
    continues: true,
    commentsFirst: true,
    tells: 'always',
    mailsFromEverybody: false,
  },
  tabbed: {
    scores: true,
    reports: true,
    continues: false,
    commentsFirst: true,
    tells: 'last',
    mailsFromEverybody: false,
  },
  calendar: {
    scores: false,
    reports: false,
    continues: false,
    commentsFirst: true,
    tells: 'always',
    mailsFromEverybody: true,
    uploadText: 'UPLOAD',
  },
} satisfies Record<string, ClosingHost>

export interface Closing {
  item: TaskItem
  status: ClosingStatus
  /** Answers of the task's form, a line each; none unless the work is completed. */
  answers: readonly object[]
  known?: KnownWork
}

/** What a screen finds out about work before it is closed; what could not be read is read again then. */
export interface KnownWork {
  taskClass?: TaskClass
  slabs?: Promise<readonly Slab[] | undefined>
  definition?: Promise<Definition | undefined>
  /** It was found open just before its comment was stored: from then on it is written without another look. */
  isOpen?: boolean
}

interface ClosingEvents {
  /** The work and what follows it are stored; alerts and mails are still on their way. */
  stored?(next: NewOccurrence | null): unknown
  /** Everything is done. The next date is told, whether it was made here or not. */
  ended?(next: NewOccurrence | null): unknown
  /** Nothing was closed: somebody else, or the same person elsewhere, was quicker. */
  gone?(): unknown
}

/** The scores of a checklist by days of delay. */
export const readSlabs = async (checklist_id: Id) =>
  listOf<Slab>(await $tenant.get('/getSlab/bychecklist', { params: { checklist_id } }))

const unlessFailed = <Answer>(reading: Promise<Answer>) =>
  reading.catch((error) => {
    logFailure('Work to be closed', error)
    return undefined
  })

export const earlySlabs = ({ checklist_id }: TaskItem): KnownWork => ({
  slabs: unlessFailed(readSlabs(checklist_id)),
})

/** Work counts as late or not from the moment at which its closing is chosen. */
export const chosenWork = (item: TaskItem): KnownWork => ({
  ...earlySlabs(item),
  taskClass: classOfTask(item, now()),
  definition: unlessFailed(readDefinition(item)),
})

/** Another choice for open work: nobody goes on with the first one from its message. */
export const chooseAnew = (item: TaskItem) =>
  !isClosed(item.Status) && takeBackOffer(path`assigned_tasks/${item.id}`)

/** The plain comment, which is kept even when the work stays open. */
export const saveComments_temp = (remarks: string | null, id: Id) =>
  $tenant.put(path`assigned_tasks/${id}`, {
    assigned__tasks: { updated_by_id: session.text('USER_ID'), remarks },
  })

/** These always say whether they were late; the others only when they were. */
const alwaysSays = ({ frequency, occurance }: TaskItem) =>
  frequency === 'Weekly' || (frequency === 'Daily' && occurance !== 'Once')

function closingRecord(
  { item, status, answers }: Closing,
  slabs: readonly Slab[],
  taskClass: TaskClass,
  { scores }: ClosingHost,
  at: string,
) {
  const user = session.text('USER_ID')
  const isLate = taskClass === 'Delay Task'
  return {
    status,
    completion_date: at,
    delayed: isLate || (alwaysSays(item) ? false : undefined),
    remarks: item.remarks,
    completed_form_data: answers,
    file_details: item.file_details,
    updated_by_id: user,
    updated_by: user,
    ...(scores && scoreOf(slabs, getDifference(item.start_date, item.end_time, at))),
  }
}

/** Alerts, mails and reports; loaded when work is closed. */
const loadSequel = async () => ({
  ...(await import('./follow-up')),
  ...(await import('@/analytics/report-sync')),
})

/**
 * Closes work and carries it to its end: escalations, the record, the next occurrence, the mail. It works on a copy of
 * its own, as the page may be left meanwhile; only comment and files go out as they stand at each try. What has failed can
 * be tried again and then goes on to the end.
 */
export async function closeWork(
  { item: given, known = {}, ...closing }: Closing,
  host: ClosingHost,
  { users, daysOff }: Surroundings,
  { stored, ended, gone }: ClosingEvents,
): Promise<boolean> {
  const item = { ...given }
  const { status } = closing
  const name = nameOfItem(item)
  const address = path`assigned_tasks/${item.id}`
  const taskClass = known.taskClass ?? classOfTask(item, now())
  if (taskClass === 'Assigned') return false

  let slabs: readonly Slab[] = []
  let definition: Definition
  let sequel: Awaited<ReturnType<typeof loadSequel>>
  const post = nextPoster()
  let next: NewOccurrence | null = null
  /** Another try looks again. */
  let look = known.isOpen ? listedWork : lookAgain
  let isTried = false
  let isMailed = true

  const steps: Step[] = [
    {
      get failure() {
        if (!mayBeClosed(item)) return `${name} was not closed.`
        return `${name} may already be closed${host.continues ? ', but has no next date yet' : ''}.`
      },
      async run() {
        await expectClosable(item, look, gone)
        look = lookAgain
        sequel = await loadSequel()
        if (host.scores) slabs = (await known.slabs) ?? (await readSlabs(item.checklist_id))
        definition = (await known.definition) ?? (await readDefinition(item))
        await clearTriggers(item)
        const { remarks, file_details } = given
        const noted = { ...item, remarks, file_details }
        const record = closingRecord({ item: noted, ...closing }, slabs, taskClass, host, now())
        if (host.continues) noteUnfinished(item, status)
        else forgetUnfinished(item)
        const answer = await storeClosing<{ data?: { checklist_tasks_id?: Id } }>(item, record)
        // It leaves the lists at once, whatever becomes of its next date.
        given.Status = status
        notesStored(given)
        if (host.reports) sequel.syncReportRows('Checklist', answer?.data?.checklist_tasks_id ?? item.task_id)
      },
    },
    {
      failure: `${name} is closed, but its next date is missing.`,
      async run() {
        const { active } = await readDefinition(item)
        next = followingWork(item, { ...definition, active }, daysOff)
        if (next && host.continues) next = await post(next)
        forgetUnfinished(item)
        stored?.(host.continues ? next : null)
      },
    },
    {
      failure: `${name} is closed, but no one will be alerted when its next date passes.`,
      async run() {
        if (!next) return
        // An answer can be lost although the alerts stand: nobody is alerted twice.
        if (isTried) await clearTriggers(item)
        isTried = true
        // Where the next occurrence is made by others, so are its mails.
        isMailed = host.continues && (await sequel.escalateNext(next, item, users))
      },
    },
    {
      failure: `${name} is closed, but the email about it was not sent.`,
      run: () => isMailed && sequel.mailStatus(item, status, taskClass, host.mailsFromEverybody),
    },
  ]
  const isDone = { failure: `${name} is closed.`, run: () => ended?.(next) }
  return runChain([...steps, isDone], address)
}
