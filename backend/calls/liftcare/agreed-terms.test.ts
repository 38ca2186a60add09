/*
 * Checks, for quotations and contracts alike, that choosing new terms in a second version leaves
 * the terms of the first one readable. It copies an approved row, moves the copy to version 2 by
 * posting a payment schedule, changes its terms twice and reads each version back.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

test.each([
  ['Quotation', 'quotation', 'payment_schedule'],
  ['Contract', 'contract', 'contract_payment_schedule'],
])('an earlier version of a %s keeps its terms', async (type, name, payment) => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const [head, owner] = [`${name}_details`, `${name}_detail_id`]
  const stored = backend
    .rows(head)
    .find((row) => row.version === 1 && row.status === `${type} Approved` && row.terms_and_condition_ids)!
  const { id } = backend.insert(head, { ...stored, status: `${type} Resubmitted` })
  const termsIn = async (version: number) => {
    const { body } = await call('GET', `/tapi/${head}_edit?${owner}=${id}&version=${version}`)
    return (body.terms as Row[]).flatMap((group) =>
      (group.terms_and_conditions as Row[]).map((term) => term.id),
    )
  }
  const first = await termsIn(0)
  expect(first.length).toBeGreaterThan(1)

  await call('POST', `/tapi/${payment}`, { [payment]: { [owner]: id, basic_value: 1 }, nextVersion: 2 })
  const change = (terms_and_condition_ids: unknown[]) =>
    call('PUT', `/tapi/${head}/${id}`, { [head]: { terms_and_condition_ids, changed: true } })
  // Two changes within one version: the first must save the old terms, and the second must not
  // replace that copy with the shortened list.
  await change(first.slice(0, 1))
  await change(first.slice(1))
  expect(await termsIn(1)).toEqual(first)
  expect(await termsIn(2)).toEqual(first.slice(1))
  // Version 0 answers with the terms in force, the same as version 2.
  expect(await termsIn(0)).toEqual(first.slice(1))
})
