/*
 * Prepares the lists for walk-ins, visits and surveys, then customers, and then visits around the
 * current day. Visits use the ids of the purposes and look up their users by email, so the users
 * of the tenant must be there first. One attended visit also gets a closing record in
 * visittransaction, which repeats its id, company and date.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder, addNames } from '../rows'

/** Adds customers, visits to them, and the lists that walk-ins, visits and surveys choose from. */
export function seedEngagement(records: Records) {
  const add = adder(records)

  addNames(records, { occasions: 'Wedding, Anniversary, Festival', visittype: 'Sales, Service, Collection' })
  add('campaigns', [
    { name: 'Monsoon check', description: 'Free check of every lift' },
    { name: 'New year', description: 'Calendars' },
    { name: 'Trade fair', description: 'Stand 14' },
  ])
  add('leadsources', [
    { name: 'Website', description: 'Form on the home page' },
    { name: 'Referral', description: 'Named by a customer' },
    { name: 'Exhibition', description: 'Met at a stand' },
  ])
  // The visittype_id values follow the order of the visit types above. The returned ids are kept
  // because the visits below refer to a purpose by id.
  const [offer, inspection, payment] = add('purposeofmeeting', [
    { name: 'Offer', visittype_id: 1 },
    { name: 'Inspection', visittype_id: 2 },
    { name: 'Payment', visittype_id: 3 },
  ])
  // The employee ids are fixed numbers, so they rely on the order in which employees were added.
  // The vendor has no employee, division or ucc_name.
  add('customer', [
    {
      name: 'Sunrise Towers',
      email: 'office@sunrise.co',
      mobile: '9810012001',
      type: 'Customer',
      ucc_name: 'SUNRISE',
      customer_type: 'Offices',
      employee_id: 2,
      division_id: 1,
      country: 'IN',
      state: 'DL',
      city: 'New Delhi',
    },
    {
      name: 'Lake View Hospital',
      email: 'admin@lakeview.co',
      mobile: '9810012002',
      type: 'Customer',
      ucc_name: 'LAKEVIEW',
      customer_type: 'Hospitals',
      employee_id: 4,
      division_id: 1,
      country: 'IN',
      state: 'RJ',
      city: 'Jaipur',
    },
    {
      name: 'Satpura Steel',
      email: 'sales@satpura.co',
      mobile: '9810012003',
      type: 'Vendor',
      country: 'IN',
      state: 'MH',
      city: 'Nagpur',
    },
  ])

  // Inserts a visit for a user of Acme, who is both its creator and the one it is assigned to.
  // Days count from the seed's clock: 0 is today and -1 yesterday. The fields are spread last, so
  // a caller can replace defaults such as the status Scheduled.
  const visit = (name: string, days: number, in_time: string, fields: object) => {
    // An unknown name gives undefined instead of an error, and the visit would then have neither
    // creator nor assignee.
    const user = records.where('users', { email: `${name}@acme.co` })[0]?.id
    return records.insert('clientvisits', {
      existing: true,
      sat_date: toDay(addDays(records.now, days)),
      in_time,
      assign_tome: user,
      assign_to_team_member: '',
      created_by: user,
      status: 'Scheduled',
      ...fields,
    })
  }
  // Contact details for visits to the first customer above. The contact person is a customer's
  // number written as text, so it depends on the order of the customers.
  const towers = {
    company: 'Sunrise Towers',
    name: 'Ila Sethi',
    email: 'office@sunrise.co',
    mobile_no: '9810012001',
    contact_person: '1',
    location: 'New Delhi',
  }
  const hospital = {
    company: 'Lake View Hospital',
    name: 'Dev Malik',
    email: 'admin@lakeview.co',
    mobile_no: '9810012002',
    contact_person: '2',
    location: 'Jaipur',
  }
  // Four visits fall on today, each for a different user, and one on tomorrow. They keep the
  // default status.
  visit('vikram', 0, '15:00:00', { ...towers, purpose_of_meeting: offer, interested_in: 'A second lift' })
  visit('imran', 0, '11:30:00', { ...hospital, purpose_of_meeting: inspection })
  visit('asha', 0, '17:00:00', { ...hospital, purpose_of_meeting: offer })
  visit('meera', 0, '10:30:00', { ...towers, purpose_of_meeting: payment })
  visit('vikram', 1, '10:00:00', { ...hospital, purpose_of_meeting: payment })
  // Yesterday's visit overrides the status, and the inserted row is taken apart because the
  // closing record needs its id, company, date and creator.
  const { id, company, sat_date, created_by } = visit('vikram', -1, '16:00:00', {
    ...towers,
    purpose_of_meeting: offer,
    status: 'Attended',
  })
  // Closes the visit above on the same day, after 40 minutes. The start time is written out again
  // and must match that of the visit; visittype_id 1 is also the type of the purpose Offer.
  records.insert('visittransaction', {
    visits_id: id,
    company,
    sat_date,
    end_date: sat_date,
    in_time: '16:00:00',
    out_time: '16:40:00',
    visittype_id: 1,
    pomeeting_id: offer,
    comments: 'Wants a second lift by summer',
    closed_by: created_by,
    status: 'Attended',
  })
  // Logged visits have a name in `contact_person`, planned ones the id of a customer.
  visit('vikram', -1, '12:00:00', {
    company: 'Harbour Mall',
    contact_person: 'Nikhil Sen',
    mobile_no: '9810012044',
    existing: false,
    out_time: '12:45:00',
    purpose_of_meeting: inspection,
    status: 'Attended',
  })
}
