/*
 * Checks the stage logic of the appraisal flow without a server or a page. A small builder turns a
 * list of submitted stages and three rater ids into a row, which flowOf reduces to done and spared
 * stages. The tables then compare the status, action or message that each role gets from it. The
 * waiting message is computed from a separate gate object, so there the row only supplies the
 * rater ids.
 */
import { expect, test } from 'vitest'
import { ALL_ON } from '../rating/raters'
import {
  actionOf,
  flowOf,
  isLeftToReviewer,
  statusOf,
  waitingFor,
  type Gate,
  type ReporteeRow,
  type Role,
} from './flow'

/** Returns a reportee by the submitted stages, such as "self app1", and the ids of the raters. */
const reportee = (stages: string, people = [1, 2, 3]) => {
  const [appraiser1, appraiser2, reviewer] = people
  // Splitting compares whole stage names, and an empty string yields no known stage, so every
  // status is 0.
  const has = (key: string) => (stages.split(' ').includes(key) ? 1 : 0)
  return {
    appraiser1,
    appraiser2,
    reviewer,
    appraiser2_name: appraiser2 ? 'Somebody' : '',
    self_status_AppDetails: has('self'),
    app1_status_AppDetails: has('app1'),
    app2_status_AppDetails: has('app2'),
    reviewer_status_AppDetails: has('reviewer'),
  } as unknown as ReporteeRow
}

// In the last row, appraiser 1 holds both appraiser roles. The second stage therefore counts as
// done once the self-rating is, and the reviewer can score after "self app1".
test.each<[string, number[], Role, string, string | undefined]>([
  ['', [1, 2, 3], 1, 'Self Rating Pending', undefined],
  ['self', [1, 2, 3], 1, 'Self Rating Done', 'Score Now'],
  ['self app1', [1, 2, 3], 1, 'Appraiser 1 Scored', 'View rating'],
  ['self', [1, 2, 3], 2, 'Self Rating Done', 'View self rating'],
  ['self app1', [1, 2, 3], 2, 'Appraiser 1 Scored', 'Score Now'],
  ['self app1 app2', [1, 2, 3], 2, 'Appraiser 2 Scored', 'View rating'],
  ['self app1', [1, 2, 3], 3, 'Appraiser 1 Scored', 'View self rating'],
  ['self app1 app2', [1, 2, 3], 3, 'Appraiser 2 Scored', 'Score Now'],
  ['self app1 app2 reviewer', [1, 2, 3], 3, 'Reviewer Scored', 'View rating'],
  // The reviewer is also the first appraiser, and there is no second one.
  ['self', [3, 0, 3], 3, 'Self Rating Done', 'Score Now'],
  ['self app1', [1, 1, 3], 3, 'Appraiser 1 Scored', 'Score Now'],
])('with "%s" submitted and raters %j, role %i sees "%s"', (stages, people, role, status, action) => {
  const flow = flowOf(reportee(stages, people), ALL_ON)
  expect([statusOf(flow, role, ALL_ON), actionOf(flow, role, ALL_ON)?.name]).toEqual([status, action])
})

// With raters 3, 0, 3 and only "self" submitted, both appraiser stages count as done, which leaves
// the reviewer stage open. Role 3 gives false because that list already offers the action.
test.each<[string, number[], Role, boolean]>([
  ['self', [3, 0, 3], 1, true],
  ['self', [3, 0, 3], 3, false],
  ['', [3, 0, 3], 1, false],
  ['self reviewer', [3, 0, 3], 1, false],
  ['self app1', [1, 3, 3], 2, true],
  ['self app1 app2', [1, 2, 3], 1, false],
])('with "%s" submitted and raters %j, role %i is sent to "Reviewer": %s', (stages, people, role, isSent) => {
  const row = reportee(stages, people)
  expect(isLeftToReviewer({ ...row, flow: flowOf(row, ALL_ON) }, role, ALL_ON)).toBe(isSent)
})

test('lets appraisers rate immediately if self-ratings are switched off', () => {
  const settings = { ...ALL_ON, self: false }
  const flow = flowOf(reportee(''), settings)
  expect([statusOf(flow, 1, settings), actionOf(flow, 1, settings)?.name]).toEqual([
    'Rating Pending',
    'Score Now',
  ])
})

test.each<[string, Partial<Gate>, Role, string]>([
  ['nothing saved yet', { scorecard: [] }, 1, ''],
  ['not open yet', { launchapp: [] }, 3, 'Wait till Reviewer Rating Opens'],
  ['no self rating', {}, 2, 'Wait for the Employee Rating'],
  [
    'only a self rating',
    { scorecard: [{ self_status: 1, app1_status: 0, app2_status: null }] },
    3,
    'Wait for the Appraiser 1 Rating',
  ],
  ['all rated', { scorecard: [{ self_status: 1, app1_status: 1, app2_status: 1 }] }, 3, ''],
  [
    'no one to wait for',
    { scorecard: [{ self_status: 1, app1_status: 0, app2_status: 0 }], tbd_emps_tbd: [] },
    3,
    '',
  ],
])('says what a rater has to wait for: %s', (_, given, role, message) => {
  // Ids 1 and 2 match the default appraisers, so both are waited for unless a case replaces the
  // list. The spread must come last to override whole fields.
  const gate = {
    scorecard: [{ self_status: 0, app1_status: 0, app2_status: 0 }],
    launchapp: [{}],
    tbd_emps_tbd: [{ id: 1 }, { id: 2 }],
    ...given,
  }
  expect(waitingFor(gate, reportee(''), role, ALL_ON)).toBe(message)
})
