/*
 * Adds two customer accounts, both owned by the same user, and two leads, one detailed and one
 * sparse. The user, lead sources and campaigns are expected to exist already, since rows refer to
 * them by id.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/** Adds customer accounts and leads. */
export function seedCrm(records: Records) {
  const add = adder(records)
  // If this user has not been added yet, the owner is undefined and the accounts are still
  // inserted without one.
  const owner = records.where('users', { email: 'vikram@acme.co' })[0]?.id
  // Both accounts share these fields. The second one adds s_ fields for another city.
  const delhi = { b_country: 'IN', b_state: 'DL', b_city: 'New Delhi' }

  add('crm_account', [
    {
      account_name: 'Harbour Hotels',
      contact_name: 'Nila Bose',
      phone: '9810045001',
      email: 'nila@harbour.co',
      user_id: owner,
      industry: 3,
      no_of_emp: 420,
      anual_revenue: 86000000,
      ...delhi,
      b_street1: '7 Ring Road',
      b_zipcode: '110001',
      attachment: [],
    },
    {
      account_name: 'Green Valley Clinics',
      contact_name: 'Omar Dey',
      phone: '9810045002',
      email: 'omar@greenvalley.co',
      user_id: owner,
      industry: 4,
      ...delhi,
      s_country: 'IN',
      s_state: 'RJ',
      s_city: 'Jaipur',
      attachment: [],
    },
  ])
  // The source and campaign numbers depend on the order in which those lists were filled. The
  // second lead has no campaign, email or place, so screens also meet a lead with gaps.
  add('client_leads', [
    {
      name: 'Tara Nair',
      new_lead_name: 'Skyline Offices',
      designation: 'Facility manager',
      phone: '9810046001',
      email: 'tara@skyline.co',
      lead_rating: 'Hot',
      leadsources_id: 2,
      campaigns_id: 1,
      industry: [1],
      n_of_work: 'Four lifts in a new tower',
      interaction: 'Site visit',
      date_of_interact: toDay(addDays(records.now, -3)),
      country: 'IN',
      state: 'MH',
      city: 'Pune',
      attachment: [],
    },
    {
      name: 'Joel Mathew',
      new_lead_name: 'Mathew and Sons',
      person: true,
      phone: '9810046002',
      lead_rating: 'Cold',
      leadsources_id: 1,
      industry: [2],
      attachment: [],
    },
  ])
}
