/*
 * Declares the tables for walk-ins, client visits, surveys, customers and leads, which index.ts
 * spreads into the schema. Each area has a parent table with rows that refer to it: walk-in
 * transactions and feedback results point to a walk-in, and visit transactions to a client visit.
 * Surveys go deeper: questions belong to a survey, answers to a question, and a result ties a
 * survey, a question and a campaign together. Much of what calls return is derived through these
 * references in `names`, so renaming a reference field means changing the paths that use it.
 */
import { table } from '../engine/schema'

/**
 * A dotted path in `names` follows a reference and then reads a field of the row it reaches. In
 * `walkintransactions`, `walkins_id.mobile_no` goes from the transaction to its walk-in and takes
 * the phone number there, so the number isn't among the transaction's own fields. References are
 * table names in strings, which is why `clientvisits` can point to `purposeofmeeting` before it is
 * declared. `survey_answer_results` is the only closed table in this group. `body` often differs
 * from the key, as with `occasions` and `occasion`, so changing one doesn't change the other.
 */
export const engagement = {
  walkins: table(
    `
    existing name email mobile_no occasions_id>occasions campaigns_id>campaigns about in_date in_time
    out_date out_time walk_heads customer_type subdivision_id>subdivision division_id>division
    branch_id>branch converter
  `,
    {
      screen: 'SCN_WALKINS',
      body: 'walkin',
      title: 'name',
      names: { division_name: 'division_id' },
      record: '*',
    },
  ),
  walkintransactions: table(
    `
    walkins_id>walkins division_id>division subdivision_id>subdivision converted reason
    employee_id[]>employee show_manager[]>employee jwel_wt jwel_no comments follow_up in_date in_time
    booking
  `,
    {
      body: 'walkintransaction',
      owner: 'walkins_id',
      by: 'active walkins_id entity_id',
      names: {
        division_name: 'division_id',
        subdivision_name: 'subdivision_id',
        employee_name: 'employee_id',
        walkins_name: 'walkins_id',
        branch_name: 'walkins_id.branch_id',
        walkins_phone: 'walkins_id.mobile_no',
        walkins_email: 'walkins_id.email',
        walkins_date: 'walkins_id.in_date',
        walkins_time: 'walkins_id.in_time',
      },
    },
  ),
  campaigns: table('name description', { screen: 'SCN_WALKIN_CAMPAIGN' }),
  occasions: table('name', { screen: 'SCN_WALKIN_OCCASION', body: 'occasion' }),
  leadsources: table('name description', { screen: 'SCN_LEADS', body: 'leadsource' }),
  feedback_question: table('question question_type', {
    screen: 'SCN_WLKN_FEEDBACK_RPRT',
    body: 'feedback_questions',
  }),
  feedback_answer: table(
    'question_id>feedback_question question_type answer_text scale_flag min max interval',
    { screen: 'SCN_WLKN_FEEDBACK_RPRT', body: 'feedback_answers', owner: 'question_id' },
  ),
  feedback_answer_result: table(
    'walkins_id>walkins question_id>feedback_question question_type date result',
    { body: 'feedback_answers_results', names: { question: 'question_id' } },
  ),
  clientvisits: table(
    `
    existing name email mobile_no sat_date in_time out_time location other_notes company
    assign_to_team_member>users assign_tome>users purpose_of_meeting>purposeofmeeting interested_in
    designation contact_person status reason
  `,
    {
      title: 'name',
      names: {
        // A function hands back the stored value as it is, so a row with `created_by` 7 gives 7
        // here. The entry below uses the field name as a path instead, and so offers the creator
        // under a second key. `surveys` uses the same kind of function for its creator.
        created_by: (row) => row.created_by,
        created_by_name: 'created_by',
        purpose_of_meeting_name: 'purpose_of_meeting',
      },
    },
  ),
  visittransaction: table(
    `
    visits_id>clientvisits sat_date end_date in_time out_time visittype_id>visittype
    pomeeting_id>purposeofmeeting company comments closed_by>users status
  `,
    { names: { visittype_name: 'visittype_id', purposeOfMeeting_name: 'pomeeting_id' } },
  ),
  visittype: table('name', { screen: 'SCN_VISIT_TYPE' }),
  purposeofmeeting: table('name visittype_id>visittype', {
    screen: 'SCN_VISIT_POM',
    body: 'purpose_of_meeting',
  }),
  surveys: table(
    `
    name description type from_date to_date publish flag frequency department_ids[]>department
    users[]>users view extended_flag extended_date extended_at assigned_date
  `,
    { screen: 'SCN_SURVEY', body: 'survey', names: { created_by: (row) => row.created_by } },
  ),
  survey_questions: table('survey_id>surveys question question_type', {
    body: 'survey_question',
    title: 'question',
    owner: 'survey_id',
    by: 'survey_id entity_id',
    names: {
      // A question has no `answer_text` field of its own. This collects the texts of the
      // `survey_answers` rows that `holding` finds for the question's id, one entry per row, so
      // three answers give a list of three and no answers give an empty list. Equal texts are not
      // merged, and an answer without a text still takes up a place. `lists` below names this key,
      // so it has to keep the same spelling there.
      answer_text: ({ id }, records) =>
        records.holding('survey_answers', 'question_id', id).map(({ answer_text }) => answer_text),
    },
    lists: 'question question_type answer_text',
  }),
  survey_answers: table(
    `
    question_id>survey_questions survey_id>surveys question_type answer_text scale_flag min max interval
    marks select correct_answer multiple_answer[]
  `,
    { body: 'survey_answer', title: 'answer_text', owner: 'question_id' },
  ),
  survey_answer_results: table(
    `
    survey_id>surveys question_id>survey_questions question_type result user_id>users
    survey_campaigns_id>survey_campaigns answering
  `,
    { body: 'survey_answer_result', owner: 'question_id', closed: true },
  ),
  // `lists` and `record` leave out `link_code`: with it, others could answer in place of the respondent.
  survey_campaigns: table(
    `
    survey_id>surveys name email type assignment_type customer_id>customer user_id>users subdomain link_code
    assigned_date count
  `,
    {
      body: 'survey_campaign',
      owner: 'survey_id',
      by: 'survey_id entity_id',
      lists: 'survey_id email type assignment_type customer_id user_id',
      record: 'survey_id email type assignment_type customer_id user_id',
    },
  ),
  survey_customer_uploads: table('name email survey_id>surveys', { body: 'survey_customer_upload' }),
  customer: table(
    `
    name email mobile contact_person country state city address_1 address_2 pincode type ucc_name
    customer_type division_id>division employee_id>employee subdivision billing_details[]
    surveys_id>surveys entity_id
  `,
    { screen: 'SCN_VISIT_CUSTOMER' },
  ),
  crm_account: table(
    `
    account_name contact_name phone email user_id>users bank_acc_no ifsc_no website industry>industry
    stat_ref_no no_of_emp anual_revenue remarks b_country b_state b_city b_street1 b_street2 b_zipcode
    attachment[] s_country s_state s_city s_street1 s_street2 s_zipcode
  `,
    { screen: 'SCN_CRM_ACCOUNTS', body: 'crm_accounts' },
  ),
  client_leads: table(
    `
    person crm_account_id>clients new_lead_name name designation phone email website
    leadsources_id>leadsources description fees no_of_emp industry[]>industry anual_rev lead_remark
    lead_rating campaigns_id>campaigns n_of_work opp_area interaction date_of_interact country state
    city street1 street2 zipcode attachment[]
  `,
    { screen: 'SCN_LEADS', body: 'clienlead' },
  ),
}
