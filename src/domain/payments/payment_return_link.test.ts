/*
 * Pins down which links count as a return from a payment, and which order references yield a
 * payment id. Either way the result is the id in lower case, or null.
 */
import { expect, it } from 'vitest'
import { readPaymentReturnLink, receiptPaymentId } from './payment_return_link'

/**
 * Contains letters, so that the upper-case rows really test the conversion to lower case.
 */
const id = '0b8f2c1e-9d3a-4f6b-8c7d-123456789abc'

it.each([
  [`tavora://payments/return?payment=${id}`, id],
  [`tavora://payments/return?from=bank&payment=${id.toUpperCase()}`, id],
  [`tavora://payments/return?payment=${id}&payment=${id}`, null],
  [`tavora://payments/return?payment=${id.slice(1)}`, null],
  ['tavora://payments/return', null],
  [`tavora://payments/other?payment=${id}`, null],
  [`tavora://payments:80/return?payment=${id}`, null],
  [`tavora://me@payments/return?payment=${id}`, null],
  [`tavora://payments/return?payment=${id}#top`, null],
  [`https://payments/return?payment=${id}`, null],
])('reads the link %s as a return from the payment %s', (link, payment) => {
  expect(readPaymentReturnLink(new URL(link))).toBe(payment)
})

// Without hyphens the id has 32 characters and gets them back; with 31 it is left as it is and
// rejected.
it.each([
  [id.toUpperCase(), id],
  [id.replaceAll('-', ''), id],
  [id.replaceAll('-', '').slice(1), null],
  ['', null],
  [null, null],
])('finds in the reference %s the payment %s', (reference, payment) => {
  expect(receiptPaymentId(reference)).toBe(payment)
})
