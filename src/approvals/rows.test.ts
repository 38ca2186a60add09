/*
 * Checks how approval rows are built for a new record and how a decision becomes the set of row
 * changes to send. The first group runs `openingRows` on lists of levels. The second derives
 * stored rows from `openingRows` and passes them to `approval`, `rejection` and `resubmission`
 * with a user and a fixed time. No request is sent, so each result depends only on the rows, the
 * user and the time passed in.
 */
import { describe, expect, test } from 'vitest'
import {
  approval,
  isLastDecision,
  openingRows,
  rejection,
  resubmission,
  type ApprovalLevel,
  type StoredApprovalRow,
} from './rows'

const now = '2024-03-05 10:00:00'

/**
 * `others` is spread last, so a case can replace the type `Lift`, as the material request case
 * does.
 */
const level = (
  id: number,
  condition_apply: 'AND' | 'OR',
  users_id: number[],
  others: Partial<ApprovalLevel> = {},
): ApprovalLevel => ({
  id,
  level: `Level ${id}`,
  transaction_type: 'Lift',
  users_id,
  condition_apply,
  ...others,
})

// In the expected strings, "1 approved open" is an approved row of user 1 with `open_seq` set. A
// bare "5" is a row that still waits for an earlier level. Approved rows keep `open_seq`.
describe('the first approval rows', () => {
  /** Lists each row with its approver, and whether it is approved and open. */
  const opened = (levels: ApprovalLevel[], userId: number) =>
    openingRows(levels, 70, { userId, now }).map(
      (row) =>
        `${row.user_id}${row.approved_status === 'Approved' ? ' approved' : ''}${row.open_seq ? ' open' : ''}`,
    )
  // With creator 3, level 11 counts as passed, so users 1 and 2 are approved. Level 12 needs
  // everybody, so 3 is approved but 4 stays open, and 5 has to wait.
  const three = [level(11, 'OR', [1, 2]), level(12, 'AND', [3, 4]), level(13, 'OR', [5])]

  // On an "OR" level the creator's approval also covers the colleagues, and the next level opens.
  // A creator on two levels, or one of a material request, gets no approval in advance. The ids
  // '9', '10' and '11' need a numeric comparison: as text, '9' would sort after '10', and level 9
  // would not count as earlier.
  test.each([
    ['when the creator is not an approver', three, 9, ['1 open', '2 open', '3', '4', '5']],
    [
      'when the creator shares an "AND" level',
      three,
      3,
      ['1 approved open', '2 approved open', '3 approved open', '4 open', '5'],
    ],
    [
      'when the creator is on an "OR" level',
      [level(11, 'OR', [1]), level(12, 'OR', [3, 4]), level(13, 'OR', [5])],
      4,
      ['1 approved open', '3 approved open', '4 approved open', '5 open'],
    ],
    [
      'when the creator is on two levels',
      [level(11, 'OR', [1]), level(12, 'OR', [1]), level(13, 'OR', [5])],
      1,
      ['1 open', '1', '5'],
    ],
    [
      'when a level has no approvers',
      [level(11, 'OR', [1]), level(12, 'OR', []), level(13, 'OR', [5])],
      9,
      ['1 open', '5 open'],
    ],
    [
      'for a material request',
      [level(11, 'OR', [1], { transaction_type: 'MR' }), level(12, 'OR', [2], { transaction_type: 'MR' })],
      2,
      ['1 open', '2'],
    ],
    [
      'when the levels have their ids as strings',
      [level('9' as never, 'OR', [1]), level('10' as never, 'OR', [5]), level('11' as never, 'OR', [6])],
      5,
      ['1 approved open', '5 approved open', '6 open'],
    ],
    ['without levels', [], 1, []],
  ])('ask the right approvers: %s', (_, levels, creator, rows) => {
    expect(opened(levels, creator)).toEqual(rows)
  })

  test('name the record, the level, the next level, and who approved it when', () => {
    // User 1 is the creator and the approver of level 11, so the first row is approved at once and
    // its `approved_seq` points to 12. Level 12 is the last one, so its row has null there.
    const rows = openingRows([level(11, 'OR', [1]), level(12, 'OR', [5])], 70, { userId: 1, now })
    expect(rows).toEqual([
      {
        transaction_type_id: 70,
        approval_setting_id: 11,
        setting_type: 'NonMonetaryLevel',
        approval_condition: 'OR',
        level: 'Level 11',
        transaction_type: 'Lift',
        user_id: 1,
        approved_status: 'Approved',
        approved_on: now,
        approved_by: 1,
        created_by: 1,
        updated_by: 1,
        approved_seq: 12,
        open_seq: true,
      },
      expect.objectContaining({
        approved_status: 'Just Created',
        approved_on: null,
        approved_by: null,
        approved_seq: null,
      }),
    ])
  })
})

describe('deciding', () => {
  // Creator 99 is on no level, so the single row starts out waiting before its status is replaced.
  // `approved_by` stays null even for an 'Approved' row, and only level 11 is open unless `others`
  // says otherwise.
  const row = (
    id: number,
    setting: number,
    user_id: number,
    approved_status: StoredApprovalRow['approved_status'],
    others: Partial<StoredApprovalRow> = {},
  ): StoredApprovalRow => ({
    ...openingRows([level(setting, 'OR', [user_id])], 70, { userId: 99, now })[0]!,
    id,
    approved_status,
    open_seq: setting === 11,
    ...others,
  })
  const sent = (decision: ReturnType<typeof approval>) =>
    decision?.approval_process_bulk.map(({ id, approved_status, approved_by }) => [
      id,
      approved_status,
      approved_by,
    ])

  test('one approver decides an "OR" level for all', () => {
    const rows = [row(1, 11, 5, 'Just Created'), row(2, 11, 6, 'Just Created'), row(3, 12, 7, 'Just Created')]
    // User 6 decides, yet row 1 of user 5 is approved too, with 6 as `approved_by`. Row 3 is on
    // level 12 and is not sent.
    const decision = approval(rows, { userId: 6, now })
    expect(sent(decision)).toEqual([
      [1, 'Approved', 6],
      [2, 'Approved', 6],
    ])
    expect(decision).toMatchObject({
      approved_setting_id: 11,
      transaction_type_id: 70,
      transaction_type: 'Lift',
    })
  })

  test('each approver of an "AND" level decides separately', () => {
    const and = { approval_condition: 'AND' } as const
    const rows = [
      row(1, 11, 5, 'Approved', and),
      row(2, 11, 6, 'Just Created', and),
      row(3, 11, 7, 'Just Created', and),
    ]
    // Row 1 is already approved and is left out. Row 2 is sent unchanged, which lets
    // `completesLevel` see that somebody on the level has yet to approve.
    expect(sent(approval(rows, { userId: 7, now }))).toEqual([
      [2, 'Just Created', null],
      [3, 'Approved', 7],
    ])
  })

  test('the last decision is the one that completes the last level', () => {
    // Builds two open rows on one level, for users 5 and 6; a null `approved_seq` means that no
    // level follows.
    const on = (setting: number, approved_seq: number | null, approval_condition: 'AND' | 'OR' = 'OR') =>
      [5, 6].map((user) =>
        row(user, setting, user, 'Just Created', { approved_seq, approval_condition, open_seq: true }),
      )
    const isLast = (rows: StoredApprovalRow[]) => isLastDecision(approval(rows, { userId: 5, now })!)
    // User 5 approves each time. The first case covers both rows and has no next level. The second
    // leads on to level 12, and in the third user 6 still has to approve.
    expect([on(12, null), on(11, 12), on(12, null, 'AND')].map(isLast)).toEqual([true, false, false])
  })

  test('an approver of two levels decides on the open one', () => {
    // User 5 has rows on levels 11 and 12, so finding the user's first row is not enough: it has
    // to be the open one that still waits.
    const rows = [
      row(1, 11, 5, 'Approved'),
      row(2, 12, 5, 'Just Created', { open_seq: true }),
      row(3, 13, 6, 'Just Created'),
    ]
    const decision = approval(rows, { userId: 5, now })
    expect(decision?.approved_setting_id).toBe(12)
    expect(sent(decision)).toEqual([[2, 'Approved', 5]])
  })

  test('a rejection closes the waiting rows of its level and of later levels', () => {
    const rows = [
      row(1, 11, 5, 'Approved'),
      row(2, 12, 6, 'Just Created', { open_seq: true }),
      row(3, 13, 7, 'Just Created'),
    ]
    // These values also apply to row 3, although it belongs to user 7 and was not open: it is
    // recorded as decided by 6, opened and made inactive. Row 1 keeps its approval and is not
    // sent.
    const common = { approved_by: 6, approved_on: now, open_seq: true, active: false }
    expect(rejection(rows, { userId: 6, now })?.approval_process_bulk).toEqual([
      {
        ...common,
        id: 2,
        user_id: 6,
        approved_status: 'Rejected',
        approval_condition: 'OR',
        level: 'Level 12',
      },
      {
        ...common,
        id: 3,
        user_id: 7,
        approved_status: 'Rejected',
        approval_condition: 'OR',
        level: 'Level 13',
      },
    ])
    // A resubmission covers the same later row, but sends neither `approval_condition` nor
    // `level`. `toEqual` would fail if they were included.
    expect(resubmission(rows, { userId: 6, now })?.approval_process_bulk[1]).toEqual({
      ...common,
      id: 3,
      user_id: 7,
      approved_status: 'resubmitted',
    })
  })

  // Each case breaks one condition for a turn: the user, the status, `open_seq` or `active`. The
  // approved and rejected rows are on level 11 and still have `open_seq` set, so that flag alone
  // does not decide. The string 'false' is truthy in JavaScript and must still count as closed.
  test.each([
    ['has no row', row(1, 11, 8, 'Just Created')],
    ['has already approved', row(1, 11, 5, 'Approved')],
    ['opens a rejected record', row(1, 11, 5, 'Rejected')],
    ['has to wait for another level', row(1, 12, 5, 'Just Created')],
    [
      'has to wait for another level, by a string',
      row(1, 11, 5, 'Just Created', { open_seq: 'false' as never }),
    ],
    ['opens an earlier round', row(1, 11, 5, 'Just Created', { active: false })],
  ])('a user who %s cannot decide', (_, stored) => {
    // The answer is null rather than an exception; `store` in `approvalOf` relies on this to tell
    // the user that nothing is left to decide.
    for (const decide of [approval, rejection, resubmission])
      expect(decide([stored], { userId: 5, now })).toBeNull()
  })
})
