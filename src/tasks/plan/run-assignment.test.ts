/*
 * Runs assignment steps against a fake server and checks which requests they send, in which order
 * and with which bodies. A recorder must be set up before the steps run, because it supplies the
 * answers and collects the requests that the test reads afterwards. The steps themselves come from
 * the kind of assignment under test, so the same work leads to different requests for a task, a
 * subtask or a plain list. The clock and the session are reset before each test, and dates and
 * user ids in the expected bodies follow from them.
 */
import type { AxiosResponse } from 'axios'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { session } from '@/frame/session/session'
import { answerRequests } from '../../../test/client'
import { reportingLine } from '@/late-work/escalation/escalation-rows'
import { resumable } from '@/kit/requests/chain'
import { markStep } from './assigned-record'
import { assignmentKinds } from './assignment-kinds'
import { PLAN_KINDS } from './plan'
import { assignmentSteps } from './run-assignment'
import type { Assignment } from './work'

/**
 * The ids link this table to the next one. A request for ES001 is answered with 11, and the set-up
 * is then requested under 11. A code or id that is missing from its table gets an empty list,
 * which is how tests leave out a scenario or its set-up.
 */
const scenario: Record<string, number> = { ES001: 11, ES004: 14 }
const setUps: Record<string, object> = {
  11: { esclation_config: 'true', users: [], esclation_details: [{ mins_hrs: 'Minutes', trigger_mins: 30 }] },
  14: { mail_config: 1, users: ['6'] },
}
const ids = { checklist_tasks_id: 2, checklist_subtasks_id: 3 }
/**
 * The work ends at 23:45, so that an escalation 30 minutes later falls on the next day.
 */
const occurrence = { ...ids, start_date: '2027-03-10', start_time: '08:00:00', end_time: '23:45:00' }

interface Options {
  scenarios?: Record<string, number>
  setUp?: Record<string, object>
  /** The occurrences that people already have. */
  occurrences?: object[]
  /** The work in each person's own list. By default, it cannot be loaded. */
  own?: object[]
}

/** Answers all requests and records them. */
function recorder({ scenarios = scenario, setUp = setUps, occurrences = [], own }: Options = {}) {
  const sent: { call: string; body: Record<string, unknown> }[] = []
  answerRequests(async (config) => {
    const url = config.url!.split('/tapi/')[1]!
    // The query is cut from the recorded call, so tests can compare plain addresses. Parameters
    // are kept as the body when a request has no data.
    sent.push({
      call: `${config.method} ${url.split('?')[0]}`,
      body: config.data ? JSON.parse(config.data) : config.params,
    })
    // The first two parts of the address choose the answer, as in get_scenarios and ES001. An
    // address that is not in the table below is answered without data.
    const [address = '', id = ''] = url.split('?')[0]!.split('/')
    const data = {
      get_scenarios: id in scenarios ? [{ id: scenarios[id] }] : [],
      esclation_get_all_scenarios: id in setUp ? [setUp[id]] : [],
      assigned_tasks_get: occurrences,
      tasks_assigned: own,
      users: [
        { id: 5, name: 'Asha' },
        { id: 6, name: 'Usha' },
      ],
    }[address]
    return { data: { data }, status: 200, statusText: '', headers: {}, config } as AxiosResponse
  })
  const bodies = (call: string) => sent.filter((request) => request.call === call).map(({ body }) => body)
  return { bodies, calls: () => sent.map(({ call }) => call) }
}

/**
 * Two weekdays and two people make four schedule rows. Day 2 is Monday, the day at which the clock
 * stands.
 */
const weekly: Assignment = {
  work: { checklist: 1, task: 2 },
  plan: { frequency: 'Weekly', start_time: ['09:00'], end_time: ['10:00'], day_of_the_week: [2, 4] },
  people: [5, 6],
}
const subtask = { ...weekly, work: { ...weekly.work, subtask: 3 } }

/**
 * Both people are in the reporting line. The steps take its keys as the users who have not left,
 * because run passes neither a leaver check nor a list of active users.
 */
const known = {
  line: reportingLine([5, 6].map((id) => ({ id, reporting_to_id: 9 }))),
  daysOff: { dates: new Set<string>(), weekdays: new Set<number>() },
}

async function run(assignments: Assignment[], kind: keyof typeof assignmentKinds) {
  // Without isNew, the steps assume that the task already has times, so a kind that replaces them
  // deletes the old ones first.
  const steps = assignmentSteps({
    kind: assignmentKinds[kind],
    assignments: () => assignments,
    after: 'Saved',
    known: () => known,
  })
  expect(await resumable(steps).run()).toBeNull()
}

beforeEach(() => {
  // A Monday, when the weekly plan is due.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-08T08:00:00') })
  // The domain appears in escalations as cmp_acme, and the user id as the creator of what is
  // saved.
  session.store({ USER_ID: '7', ENTITY_ID: '1', domain: 'acme' })
})
afterEach(() => void vi.useRealTimers())

test('replaces the schedule of a task, then assigns the work, sets up escalations and sends emails', async () => {
  const { bodies, calls } = recorder()
  await run([weekly], 'task')
  // The set drops repeated calls but keeps the order in which they first occur. The delete has to
  // come before the new schedule is posted, or it would remove the new rows too.
  expect([...new Set(calls())]).toEqual([
    'delete delete_existing/2/delete',
    'post checklist_frequency',
    'get assigned_tasks_get/2/task_level_assign',
    'post assigned_tasks',
    'get get_scenarios/ES001',
    'get esclation_get_all_scenarios/11',
    'get esclationtriggerupdate/2/5/onlytsk',
    'get esclationtriggerupdate/2/6/onlytsk',
    'post esclationtriggerbulk',
    'get get_scenarios/ES004',
    'get esclation_get_all_scenarios/14',
    'get send_mail_assign_tasks/mail',
  ])
  expect(bodies('post checklist_frequency')).toHaveLength(4)
  // The rows list the days of one person before those of the next, so the second row is still for
  // user 5, on day 4.
  expect(bodies('post checklist_frequency')[1]).toEqual({
    frequency: {
      users_id: 5,
      frequency: 'Weekly',
      start_time: '09:00',
      end_time: '10:00',
      day_of_the_week: 4,
      checklist_tasks_id: 2,
      checklist_id: 1,
      created_by: '7',
    },
  })
  const trigger = bodies('post esclationtriggerbulk')[0]!.trigger as object[]
  expect(trigger).toHaveLength(2)
  // The work ends at 10:00 on Monday and the trigger is 30 minutes, which gives 10:30 on the same
  // day.
  expect(trigger[0]).toEqual({
    sub_domain: 'cmp_acme',
    user_id: 5,
    reporting_id: 9,
    start_time: '09:00',
    end_time: '10:00',
    task_id: 2,
    created_by: '7',
    frequency: 'Weekly',
    start_date: '2027-03-08',
    checklist_id: 1,
    esclation_date: '2027-03-08',
    esclation_time: '10:30:00',
  })
  // Usha is left out of the emails.
  expect(bodies('get send_mail_assign_tasks/mail')).toEqual([
    { chckid: 1, user_id: 5, last_id: 2, flags: 'Task', loggedid: '7' },
  ])
})

test('assigns the next date of a changed plan only to people without open work', async () => {
  // Work is open while its completion date is null. Asha therefore keeps hers, and Usha, whose
  // work is completed, gets the next date.
  const asha = { user_name: 'Asha', completion_date: null }
  const { bodies, calls } = recorder({
    occurrences: [asha, { ...asha, user_name: 'Usha', completion_date: 'x' }],
  })
  await run([weekly], 'task')
  expect(calls()).not.toContain('get holiday_weekoff_skip_assign_task')
  expect(bodies('post assigned_tasks')).toMatchObject([
    { assigned__tasks: { users_id: 6, start_date: '2027-03-08', day_of_the_week: 2, checklist_tasks_id: 2 } },
  ])
  // Escalations cover the work given in this run, so Asha's open work must not add a second
  // trigger.
  expect(bodies('post esclationtriggerbulk')).toMatchObject([{ trigger: [{ user_id: 6 }] }])
})

test('saves a daily plan without a choice as several times a day, because the next date depends on it', async () => {
  const { bodies } = recorder()
  // The choice is filled in before the steps read the plan, so the occurrence and the schedule row
  // agree on it.
  await run([{ ...subtask, plan: { frequency: 'Daily', start_time: ['09:00'] } }], 'subtaskList')
  const daily = { frequency: 'Daily', occurance: 'Multiple', start_time: '09:00' }
  expect(bodies('post assigned_tasks')[0]).toMatchObject({ assigned__tasks: daily })
  expect(bodies('post checklist_frequency')[0]).toMatchObject({ frequency: daily })
})

test('assigns no work twice, and escalates a new subtask from its first occurrence', async () => {
  const open = (user_name: string) => ({ user_name, completion_date: null })
  const changed = recorder({ occurrences: [open('Asha'), open('Usha')] })
  await run([weekly], 'task')
  expect(changed.calls()).not.toContain('get holiday_weekoff_skip_assign_task')
  expect(changed.bodies('post assigned_tasks')).toEqual([])
  // No one was given work in this run, so there is nothing to escalate.
  expect(changed.bodies('post esclationtriggerbulk')).toEqual([])

  const added = recorder({ own: [occurrence] })
  await run([subtask], 'newSubtask')
  expect(added.calls()).not.toContain('delete delete_existing/2/delete')
  // The start comes from the loaded occurrence and not from the plan, which would give March 8.
  // Its end at 23:45 plus 30 minutes is 00:15 on March 11. The empty object matches any second
  // trigger, so just the count is checked for it.
  expect(added.bodies('post esclationtriggerbulk')[0]).toMatchObject({
    trigger: [
      { subtask_id: 3, start_date: '2027-03-10', esclation_date: '2027-03-11', esclation_time: '00:15:00' },
      {},
    ],
  })
  // Two emails are expected here, whereas the same mail set-up leaves a single one for a task.
  expect(added.bodies('get send_mail_assign_tasks/mail')).toHaveLength(2)

  // Without an occurrence, escalations count from the first due day.
  const notBegun = recorder()
  await run([subtask], 'newSubtask')
  expect(notBegun.bodies('post esclationtriggerbulk')[0]).toMatchObject({
    trigger: [{ start_date: '2027-03-08', esclation_time: '10:30:00' }, {}],
  })
})

test('keeps the entity and the user with which the save began', async () => {
  const { bodies } = recorder({ occurrences: [occurrence] })
  const kind = assignmentKinds.newSubtask
  // The steps must be built before the session changes, because assignmentSteps reads the user and
  // entity when it is called and not when a step runs.
  const steps = [
    markStep(weekly.work, 'Saved'),
    ...assignmentSteps({ kind, assignments: () => [subtask], after: 'Saved', known: () => known }),
  ]
  session.store({ USER_ID: '8', ENTITY_ID: '2' })
  expect(await resumable(steps).run()).toBeNull()
  expect(bodies('put chcklist_tasks/2')).toMatchObject([{ chcklist_tasks: { updated_by: '7' } }])
  expect(bodies('post checklist_frequency')).toHaveLength(4)
  for (const { frequency } of bodies('post checklist_frequency'))
    expect(frequency).toMatchObject({ entity: '1', created_by: '7' })
  expect(bodies('post esclationtriggerbulk')).toMatchObject([{ trigger: [{ created_by: '7' }, {}] }])
  // The mail scenario is looked up once, although two people get the work.
  expect(bodies('get get_scenarios/ES004')).toHaveLength(1)
})

test('posts the first occurrence of each person when the plain lists assign work', async () => {
  const { bodies, calls } = recorder()
  await run([{ ...subtask, daily: 'Once' }], 'subtaskList')
  expect(calls()).toHaveLength(7)
  // The weekly plan has no daily choice, so "Once" comes from the assignment itself. The exact
  // comparison also shows that no start date is sent, unlike for a task.
  expect(bodies('post assigned_tasks')[0]).toEqual({
    assigned__tasks: {
      users_id: 5,
      start_time: '09:00',
      end_time: '10:00',
      day_of_the_week: 2,
      frequency: 'Weekly',
      occurance: 'Once',
      checklist_tasks_id: 2,
      checklist_subtasks_id: 3,
      created_by: '7',
    },
  })
})

test('dates all work itself, except what the plain lists assign from plans that repeat', async () => {
  // The plan carries the fields that the various frequencies need, so the loop can change the
  // frequency alone.
  const plan = {
    ...weekly.plan,
    day_of_the_month: [5],
    start_date: ['2027-04-01'],
    occurance: 'Once' as const,
  }
  const undated: string[] = []
  for (const kind of Object.keys(assignmentKinds) as (keyof typeof assignmentKinds)[])
    for (const frequency of PLAN_KINDS) {
      // Because Asha has the work already, the server is not asked to assign it.
      const { bodies } = recorder({ occurrences: [{ user_name: 'Asha', completion_date: null }] })
      await run([{ ...subtask, plan: { ...plan, frequency } }], kind)
      // If nothing was posted, the default leaves the work undefined and the next check fails.
      const [{ assigned__tasks: work } = {}] = bodies('post assigned_tasks')
      expect(work).toMatchObject({ users_id: 6, frequency })
      if (!(work as { start_date?: string }).start_date) undated.push(`${kind} ${frequency}`)
    }
  const repeated = ['Daily', 'Weekly', 'Monthly']
  // The comparison depends on order. Kinds come in the key order of assignmentKinds and
  // frequencies in that of PLAN_KINDS, so moving an entry there can break this test.
  expect(undated).toEqual(
    ['taskList', 'subtaskList'].flatMap((kind) => repeated.map((one) => `${kind} ${one}`)),
  )
})

test("sends the escalations of a task's subtasks together, sorted by person", async () => {
  const { bodies, calls } = recorder()
  const second = { ...subtask, work: { ...subtask.work, subtask: 4 } }
  await run([subtask, second], 'subtaskOfTask')
  const trigger = bodies('post esclationtriggerbulk')[0]!.trigger as Record<string, unknown>[]
  // The steps collect the work by subtask first, as 5 and 6 for subtask 3, then 5 and 6 for
  // subtask 4. The expected order shows that the triggers are sorted again before they are sent.
  expect(trigger.map(({ user_id, subtask_id }) => [user_id, subtask_id])).toEqual([
    [5, 3],
    [5, 4],
    [6, 3],
    [6, 4],
  ])
  expect(trigger[0]).toMatchObject({ entity_id: '1' })
  expect(calls()).not.toContain('get send_mail_assign_tasks/mail')
})

test('sends emails only if task escalation exists and, for subtasks, if it is set up', async () => {
  // Both callers get the same assignment, so a different count comes from the kind and not from
  // the work.
  const mailsSent = async (caller: 'task' | 'subtask', options: Options) => {
    const { bodies } = recorder(options)
    await run([weekly], caller)
    return bodies('get send_mail_assign_tasks/mail').length
  }
  // Scenario ES001 still exists here with id 11, but the request for its set-up gets an empty
  // list.
  const notSetUp = { setUp: { 14: setUps[14]! } }
  // The mail set-up exists in this case, but without ES001 a task sends no emails.
  expect(await mailsSent('task', { scenarios: { ES004: 14 } })).toBe(0)
  expect(await mailsSent('task', notSetUp)).toBe(1)
  expect(await mailsSent('subtask', notSetUp)).toBe(0)
})
