/*
 * Creates the employees of both entities from two text tables, along with user accounts for some
 * of them. Each line is resolved against the branches, departments and designations, so these must
 * be seeded before, and so must the roles and products. Managers are found in maps filled line by
 * line, which ties the result to the order of the lines. Settings for the employee form and for
 * ratings follow at the end.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { hashPassword } from '../../session/passwords'
import { userTable } from '../../session/sessions'
import { sampleUsers } from '..'

/** Employee number, name, designation, department and the manager's number. */
const PEOPLE = `
  E001 Asha Rao, Managing Director, Management, -
  E002 Vikram Nair, Service Manager, Service, E001
  E003 Meera Iyer, Accountant, Accounts, E002
  E004 Imran Sheikh, Technician, Service, E002
  E005 Kavita Joshi, HR Executive, Human Resources, E001
  E006 Rajesh Kumar, Plant Manager, Production, E001
  E007 Sunita Yadav, Supervisor, Production, E006
  E008 Arjun Mehta, Supervisor, Service, E002
  E009 Farah Khan, Technician, Service, E008
  E010 Gopal Verma, Technician, Service, E008
  E011 Lakshmi Menon, Sales Executive, Sales, E001
  E012 Manoj Gupta, Sales Executive, Sales, E011
  E013 Neha Bansal, Sales Executive, Sales, E011
  E014 Omkar Jadhav, Technician, Production, E007
  E015 Pooja Singh, Technician, Production, E007
  E016 Ravi Kulkarni, Technician, Service, E008
  E017 Sanjay Patel, Accountant, Accounts, E003
  E018 Tara Bose, HR Executive, Human Resources, E005
`

/** Employees of the second entity. */
const SOUTH = `
  S001 Anand Krishnan, Plant Manager, Service, -
  S002 Bhavna Reddy, Supervisor, Service, S001
  S003 Deepak Pillai, Technician, Service, S002
  S004 Elango Selvam, Technician, Service, S002
  S005 Geetha Suresh, Sales Executive, Sales, S001
  S006 Hari Varma, Sales Executive, Sales, S005
  S007 Jaya Prasad, Technician, Service, S002
`

/**
 * Gender is looked up by first name. A woman added to the tables above must be added here too, or
 * she is stored as male.
 */
const WOMEN = new Set('Asha Meera Kavita Sunita Farah Lakshmi Neha Pooja Tara Bhavna Geetha Jaya'.split(' '))

/** Adds a user with the sample password for this email. Users without one cannot sign in. */
export function seedUser(records: Records, fields: Record<string, unknown> & { email: string }): Row {
  // The password is set after the given fields, so one passed in by a caller has no effect. An
  // email that is not among the sample users gets an empty one.
  const password = sampleUsers.find(({ email }) => email === fields.email)?.password
  return records.insert(userTable(records.tenant), {
    ...fields,
    password: password ? hashPassword(password, 256) : '',
  })
}

/**
 * `north` and `south` are the ids of the two entities, and `roles` holds the ids of roles that
 * already exist.
 */
export function seedPeople(
  records: Records,
  [north = 0, south = 0]: number[],
  roles: Record<'admin' | 'manager' | 'user' | 'technician', number>,
) {
  // Looked up by employee number first, then by designation, and otherwise the plain user role
  // applies. E004 is thus a technician, while E003 and even the plant manager E006 are plain
  // users.
  const roleOf: Record<string, number> = {
    E001: roles.admin,
    E002: roles.manager,
    Technician: roles.technician,
  }
  for (const [entity, text] of [
    [north, PEOPLE],
    [south, SOUTH],
  ] as const) {
    // The second entity may borrow rows of the first, which it needs for designations. Departments
    // are looked up without this, strictly within the entity.
    const idOf = (table: string, name: string) =>
      records.where(table, { name }).find(({ entity_id }) => entity_id === entity || entity_id === north)?.id
    const branch = records.where('branch', { entity_id: entity })
    const employees = new Map<string, Row>()
    const users = new Map<string, Row>()

    // A line has exactly four parts, and the person exactly three words, so a last name of two
    // words would lose its second. The first name alone makes the email and must be unique across
    // both tables.
    for (const [index, line] of text.trim().split('\n').entries()) {
      const [person = '', designation = '', department = '', head = ''] = line.trim().split(', ')
      const [empno = '', name = '', last_name = ''] = person.split(' ')
      const email = `${name.toLowerCase()}@acme.co`
      // Lines alternate between the first two branches of the entity; a third one gets no
      // employees.
      const place = {
        branch_id: branch[index % 2]?.id,
        department_id: records.where('department', { name: department, entity_id: entity })[0]?.id,
        designation_id: idOf('designation', designation),
        entity_id: entity,
      }
      // A manager has to stand above the people who report to them, or the lookup finds nothing.
      // The dash of a head finds nothing either and gives 0, which also sets `higher_position` and
      // leaves `appraiser1` null.
      const reporting_to = employees.get(head)?.id ?? 0
      // The first twelve lines of each table get an account, which covers the whole second entity.
      // Managers of these people must be among the twelve as well, because `reporting_to_id`
      // refers to a user and not to an employee.
      const hasUser = index < 12
      // The row is built before it enters the map. The first employee therefore finds the map
      // empty and has no reviewer, and later ones get that first employee.
      employees.set(
        empno,
        records.insert('employee', {
          ...place,
          empno,
          refno: `R-${empno}`,
          name,
          last_name,
          email,
          mobile: [{ number: `98100${String(10000 + index * 137)}`, prefix: '+91' }],
          gender: WOMEN.has(name) ? 'Female' : 'Male',
          doj: toDay(addDays(records.now, -400 - index * 90)),
          effectivefrom: toDay(addDays(records.now, -200)),
          country: 'IN',
          profile_pic: [],
          region: [],
          channel: [],
          sub_channels: [],
          secondary_branch: [],
          secondary_route: [],
          reporting_to,
          higher_position: reporting_to === 0,
          appraisers: 1,
          appraiser1: reporting_to || null,
          reviewer: employees.values().next().value?.id ?? null,
          is_user: hasUser,
        }),
      )
      if (!hasUser) continue
      const user = seedUser(records, {
        ...place,
        name: `${name} ${last_name}`,
        email,
        roles: [roleOf[empno] ?? roleOf[designation] ?? roles.user],
        emp_ref_no: `R-${empno}`,
        reporting_to_id: users.get(head)?.id ?? 0,
        entity: empno === 'E001' ? [north, south] : [entity],
        secondary_branch: [],
        secondary_route: [],
      })
      users.set(empno, user)
      // Every account is given all products, valid for the last 200 days, but only for the entity
      // of its table, even for E001, who belongs to both.
      for (const { id: product_id } of records.all('product')) {
        const effective_from = toDay(addDays(records.now, -200))
        records.insert('user_products', { users_id: user.id, product_id, effective_from, entity: [entity] })
      }
    }
  }
  // `FIELDS` is a constant declared further down, so this function can only run once the module
  // has been loaded.
  for (const entity_id of [north, south]) {
    for (const right of ['landing', 'add_screen'])
      records.insert('employee_setting', { entity_id, right, ...FIELDS })
  }
  records.insert('tenant_masters', {
    type: 'RatingSetting',
    self_rating: true,
    app1_rating: true,
    app2_rating: true,
  })
  records.insert('tenant_masters', { type: 'CalcSetting', show: 1 })
}

/** The optional fields of an employee, all shown. */
const FIELDS = Object.fromEntries(
  `emergency_contact_no address_line to_be_desided birth_date date_of_joining gender_flag gender blood_group
  channel_division sub_channel_division category_product to_be_replaced_for effective_from documents experience
  investment_declaration bank_details increment_details area_master location_master route_master team_master
  has_two_wheeler personal_contact_no residential_area qualification reprimanded_from_to safety_shoe_size week_off`
    .split(/\s+/)
    .map((field) => [field, true]),
)
