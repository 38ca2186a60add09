import { attemptSaved, firstAttempt } from '@/frame/requests/first-attempt'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain, withdrawOffer, type Step } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isClosed, type ClosingStatus } from '../../plan/occurrence'
import { classOfTask, takesWholeDay, type TaskClass } from '../due-class'
import type { Surroundings } from '../items/surroundings'
import { notesStored } from '../items/notes'
import { expectClosable, listedWork, lookAgain, mayBeClosed, storeClosing } from '../items/stored-work'
import { nameOfItem, type TaskItem } from '../items/task-item'
import { readSetUp } from '@/late-work/escalation/scenario'
import { readSlabs } from '../read-slabs'
import { delayOf, scoreOf, type Slab } from '../slab-score'
import { clearTriggers, readDefinition, type Definition } from './definition'
import { followingWork, nextPoster, type NewOccurrence } from './post-next'
import { forgetUnfinished, noteUnfinished } from './unfinished'

/** What differs between the screens on which work is closed. */
export interface ClosingHost {
  /** Whether a score is saved, based on the slabs of the checklist. */
  scores: boolean
  /** Whether the new report rows are sent to the analytics service. */
  reports: boolean
  /** Whether the next occurrence is created, with its escalations. */
  continues: boolean
  /** Whether the comment is saved before the user is asked to confirm, instead of afterwards. */
  commentsFirst: boolean
  /**
   * When a dialog, not a toast, confirms the closing. With "last", only if there is no next date, or one that
   * has already passed.
   */
  notice: 'always' | 'last' | 'never'
  /** Whether an email is sent even if the scenario excludes the user. */
  mailsFromEverybody: boolean
  /** The label of the button for uploading files. */
  uploadText?: string
}

export const closingHosts = {
  pane: {
    scores: true,
    reports: false,
    continues: true,
    commentsFirst: false,
    notice: 'never',
    mailsFromEverybody: false,
  },
  landing: {
    scores: true,
    reports: false,
    continues: true,
    commentsFirst: true,
    notice: 'last',
    mailsFromEverybody: false,
  },
  tabbed: {
    scores: true,
    reports: true,
    continues: false,
    commentsFirst: true,
    notice: 'last',
    mailsFromEverybody: false,
  },
  calendar: {
    scores: false,
    reports: false,
    continues: false,
    commentsFirst: true,
    notice: 'always',
    mailsFromEverybody: true,
    uploadText: 'UPLOAD',
  },
} satisfies Record<string, ClosingHost>

export interface Closing {
  item: TaskItem
  status: ClosingStatus
  /** The answers to the task's form, one entry per line. Empty unless the work is completed. */
  answers: readonly object[]
  known?: KnownWork
}

/** How late tasks escalate. `found` is undefined if the organisation has no such scenario. */
interface Scenario {
  found: Awaited<ReturnType<typeof readSetUp>>
}

const readScenario = async (): Promise<Scenario> => ({ found: await readSetUp('ES001') })

/** What a screen has loaded before the work is closed. What failed to load is loaded again then. */
export interface KnownWork {
  /** When the user chose how to close the work. It decides whether the work counts as late. */
  chosenAt?: string
  setUp?: Promise<Scenario | undefined>
  slabs?: Promise<readonly Slab[] | undefined>
  definition?: Promise<Definition | undefined>
  /** Whether the work was open just before its comment was saved. If so, it is not checked again. */
  isOpen?: boolean
}

interface ClosingEvents {
  /** Called when the work and its next date are saved. Escalations are still to follow. */
  stored?(next: NewOccurrence | null): unknown
  /**
   * Called when everything but the email is done, with the next date, whether or not it was created here.
   */
  ended?(next: NewOccurrence | null): unknown
  /** Called if nothing was closed because the work was already closed or handed over elsewhere. */
  gone?(): unknown
}

const unlessFailed = <Answer>(reading: Promise<Answer>) =>
  reading.catch((error) => {
    logFailure('Work to be closed', error)
    return undefined
  })

export const earlySlabs = ({ checklist_id }: TaskItem): KnownWork => ({
  slabs: unlessFailed(readSlabs(checklist_id)),
})

/** Loads what closing needs as soon as the user has chosen how to close the work. */
export const chosenWork = (item: TaskItem): KnownWork => ({
  ...earlySlabs(item),
  chosenAt: now(),
  setUp: unlessFailed(readScenario()),
  definition: unlessFailed(readDefinition(item)),
})

/** Withdraws the offer to retry an earlier choice, because the user has made a new one. */
export const withdrawRetry = (item: TaskItem) =>
  !isClosed(item.Status) && withdrawOffer(path`assigned_tasks/${item.id}`)

/** Saves only the comment. It is kept even if the work stays open. */
export const saveComments_temp = (remarks: string | null, id: Id) =>
  $tenant.put(path`assigned_tasks/${id}`, {
    assigned__tasks: { updated_by_id: session.text('USER_ID'), remarks },
  })

/** Whether `delayed` is always saved. Otherwise, it is only saved if the work is late. */
const alwaysSays = (item: TaskItem) => item.frequency === 'Weekly' || takesWholeDay(item)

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
    ...(scores && scoreOf(slabs, delayOf(item, at))),
  }
}

/** Loads the code for escalations, emails and reports when work is closed. */
const loadSequel = async () => ({
  ...(await import('./follow-up')),
  ...(await import('@/analytics/report-sync')),
})

/**
 * Closes work: turns off its escalations, saves the record and creates the next occurrence with its
 * escalations. The email is sent in the background.
 * It uses a copy of the item because the user may leave the page, but each attempt sends the latest comment
 * and files. After a failure, the user can resume from the message.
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
  const attempt = `${address} ${status}`
  const at = firstAttempt(attempt)
  const [decisive] = [at, known.chosenAt ?? at].sort()
  const taskClass = classOfTask(item, decisive!)
  if (taskClass === 'Assigned') return false

  let slabs: readonly Slab[] = []
  let definition: Definition
  let sequel: Awaited<ReturnType<typeof loadSequel>>
  const post = nextPoster()
  let next: NewOccurrence | null = null
  /** A retry always checks the latest state. */
  let look = known.isOpen ? listedWork : lookAgain
  let isNextTried = false
  let isTried = false
  let isMailed = true
  let scenario: Scenario | undefined
  const setUp = async () => (scenario ??= (await known.setUp) ?? (await readScenario())).found

  const mail: Step = {
    failure: `${name} is closed, but the email about it was not sent.`,
    run: async () => sequel.mailStatus(item, status, taskClass, host.mailsFromEverybody, await setUp()),
  }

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
        const record = closingRecord({ item: noted, ...closing }, slabs, taskClass, host, at)
        if (host.continues) noteUnfinished(item, status)
        else forgetUnfinished(item)
        const answer = await storeClosing<{ data?: { checklist_tasks_id?: Id } }>(item, record)
        attemptSaved(attempt)
        // The work leaves the lists immediately, whatever happens to its next date.
        given.Status = status
        notesStored(given)
        if (host.reports) sequel.syncReportRows('Checklist', answer?.data?.checklist_tasks_id ?? item.task_id)
      },
    },
    {
      failure: `${name} is closed, but its next date is missing.`,
      async run() {
        // The task of a subtask may have been deleted since the first attempt.
        if (isNextTried) await lookAgain(item)
        isNextTried = true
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
        // The escalations may be saved although the response was lost. Clear them to alert no one twice.
        if (isTried) await clearTriggers(item)
        isTried = true
        // If the next occurrence is not created here, no email is sent from here either.
        isMailed = host.continues && (await sequel.escalateNext(next, item, users, { setUp: await setUp() }))
      },
    },
    {
      failure: `${name} is closed.`,
      run() {
        // It has its own offer to try again, which stays when the user closes other work.
        if (isMailed) void runChain([mail])
        return ended?.(next)
      },
    },
  ]
  return runChain(steps, address)
}
