import type { Call, Calls } from '../../engine/call'
import { inPeriod } from '../../engine/filters'
import { usersBelow } from '../../engine/people'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { same } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { findTable } from '../../tables'

const activeLines = (records: Rows, id: unknown) =>
  records.holding('walkintransactions', 'walkins_id', id).filter(({ active }) => active !== false)

const walkins = list('walkins', {
  where: { active: true },
  by: 'user_id=created_by entity_id',
  date: 'in_date',
  answers: `name email mobile_no in_date in_time customer_type existing division_name walk_heads converter
    counter converted_counter`,
  names: {
    counter: ({ id }, records) => activeLines(records, id).length,
    converted_counter: ({ id }, records) => activeLines(records, id).filter((line) => line.converted).length,
  },
})

const NO_BRANCH = ['', 'null', '0']

/** Whether a walk-in is from one of these branches. "branch" means all, an empty id means no branch. */
function isOfBranch({ branch_id }: Row, asked: string[]) {
  if (asked.includes('branch')) return true
  return asked.some((id) => (branch_id ? same(branch_id, id) : NO_BRANCH.includes(id)))
}

const CUSTOMER_TYPES = ['Purchase', 'Order', 'Chit', 'Repair']
const typeOf = ({ walkins_id }: Row, records: Rows) =>
  records.get('walkins', Number(walkins_id))?.customer_type

/** Returns the customer type if it was typed in instead of chosen from the list. */
function typedType(row: Row, records: Rows) {
  const type = typeOf(row, records)
  return type && !CUSTOMER_TYPES.includes(String(type)) ? type : null
}

const reportLines = list('walkintransactions', {
  where: { active: true },
  by: 'div=division_id subdiv=subdivision_id empname=employee_id convet=converted entity_id',
  answers: `walkins_id walkins_name walkins_phone walkins_email walkins_date walkins_time walk_heads customer_type
    customer_type_comment campaigns occasions division_name subdivision_name employee_name branch_name converted
    jwel_wt comments follow_up reason booking`,
  names: {
    walk_heads: 'walkins_id.walk_heads',
    customer_type: (row, records) => (typedType(row, records) ? 'Others' : typeOf(row, records)),
    customer_type_comment: typedType,
    campaigns: 'walkins_id.campaigns_id.name',
    occasions: 'walkins_id.occasions_id.name',
  },
  only: (row, { records, query }) => {
    const walkin = records.get('walkins', Number(row.walkins_id))
    return Boolean(walkin && inPeriod(query)(walkin.in_date) && isOfBranch(walkin, query.list('branch')))
  },
})

/** Returns the matching sales lines, and lists with one entry per walk-in to calculate totals from. */
function report(call: Call) {
  const { data } = reportLines(call) as { data: Row[] }
  const ids = [...new Set(data.map(({ walkins_id }) => Number(walkins_id)))]
  const found = ids.flatMap((id) => call.records.get('walkins', id) ?? [])
  const idsOf = (rows: Row[]) => rows.map(({ id }) => id)
  return {
    data,
    walkin_count: ids,
    walk_heads: found.map(({ walk_heads }) => walk_heads),
    conversion: ids.filter((id) => data.some((line) => same(line.walkins_id, id) && line.converted)),
    exist_count: idsOf(found.filter(({ existing }) => existing)),
    new_count: idsOf(found.filter(({ existing }) => !existing)),
  }
}

const optionsOf = (question: (row: Row) => unknown): Names => ({
  answer_text: (row, records) =>
    records.holding('feedback_answer', 'question_id', question(row)).map(({ answer_text }) => answer_text),
})

/** Walk-ins, their sales lines and the feedback of visitors. */
export const walkinCalls: Calls = {
  // Users who added a walk-in, and those above them, can change it without the right to edit.
  'PUT walkins/:id': (call) => {
    const table = findTable('walkins')
    const { created_by } = visibleRow(call, table, call.path.id)
    const isOwn = usersBelow(call).has(Number(created_by))
    return plainCall(call, isOwn ? unguarded(table) : table, call.path.id)
  },
  'GET getWalkins/filter': (call) => {
    // To get only the number of walk-ins, the client sends "no_data" as the page and the size.
    call.query.passOver('live_date', 'page', 'size')
    return walkins(call)
  },
  'GET getwalkintransactions/filter': report,
  'GET getfeedback_questions_withOptions': list('feedback_question', {
    where: { active: true },
    by: 'entity',
    answers: 'question question_type answer_text',
    names: optionsOf(({ id }) => id),
  }),
  'GET getfeedbackResult_withQandA': list('feedback_answer_result', {
    by: 'entity walkin_id=walkins_id',
    answers: 'question question_type answer_text result',
    names: optionsOf(({ question_id }) => question_id),
  }),
}
