/*
 * Tables of texts, each with the address that `contactLink` must return or undefined where the
 * text stays plain.
 */
import { expect, test } from 'vitest'
import { contactLink } from './contact-link'

// The slash is outside the characters `PHONE` allows. Without it, two numbers still fail: 23
// characters exceed 20, and 20 digits exceed 15.
test.each([
  ['phone', '98765 43210', 'tel:9876543210'],
  ['phone', '+91 (22) 2345-6789', 'tel:+912223456789'],
  ['phone', '98765 43210 / 98201 12345', undefined],
  ['phone', '98765 43210 98201 12345', undefined],
  ['phone', 'ask Asha', undefined],
  ['email', 'asha@plant.info', 'mailto:asha@plant.info'],
  ['email', 'asha@plant.info, ravi@plant.info', undefined],
] as const)('the %s "%s" links to %s', (kind, text, link) => {
  expect(contactLink(kind, text)).toBe(link)
})
