/*
 * Checks that a mail address needs a recipient and a website needs https, and that an accepted
 * address comes back unchanged.
 */
import { expect, it } from 'vitest'
import { supportContact } from './support_contact'

it.each([
  ['mailto:help@tavora.example', true],
  ['https://tavora.example/help', true],
  ['', false],
  ['mailto:', false],
  ['help@tavora.example', false],
  ['http://tavora.example', false],
  ['javascript:alert(1)', false],
])('offers "%s" as the contact for support: %s', (address, isOffered) => {
  expect(supportContact(address)).toBe(isOffered ? address : null)
})
