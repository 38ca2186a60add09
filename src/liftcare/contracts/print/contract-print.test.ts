import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { contractTerm } from './contract-print'
import { getRoman } from './roman'

test('sections are numbered in Roman figures', () => {
  expect([0, 3, 4, 9, 14, 1994].map(getRoman)).toEqual(['', 'III', 'IV', 'IX', 'XIV', 'MCMXCIV'])
})

test('the term counts calendar years', () => {
  expect(contractTerm('2024-04-01', '2025-03-31')).toBe('1 year')
  expect(contractTerm('2024-04-01', '2027-03-31')).toBe('3 years')
  expect(contractTerm('2024-01-01', '2024-12-31')).toBe('0 year')
})

test('a contract is printed with its lifts, what they cost and what is done for them', async () => {
  const client = await openClient('/Contract')
  await client.click('Convert to pdf CN-1202')
  await client.see('I. Lifts and prices')
  for (const text of [
    'City Records Office',
    '89,208.00',
    'Payment Frequency',
    'Northstar',
    'Preventive maintenance',
    'Taxes are extra',
  ])
    await client.see(text)
})
