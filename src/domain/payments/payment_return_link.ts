import { isUuid } from '@/core/json/is_uuid'

/**
 * The payment from whose page somebody comes back with this link; null for every other link. Browsers do not agree on
 * what is the host of such an address, so it is read as a text.
 */
export function readPaymentReturnLink({ href }: URL): string | null {
  const [, query] = /^tavora:\/\/payments\/return\?([^#]*)$/.exec(href) ?? []
  const [payment, ...others] = new URLSearchParams(query).getAll('payment')
  return payment !== undefined && others.length === 0 && isUuid(payment) ? payment.toLowerCase() : null
}

/** The payment that an order refers to, with or without hyphens; null when the text names none. */
export function receiptPaymentId(reference: string | null): string | null {
  const id = (reference ?? '').toLowerCase()
  const hyphenated = id.length === 32 ? id.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-') : id
  return isUuid(hyphenated) ? hyphenated : null
}
