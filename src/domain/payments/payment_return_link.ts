import { isUuid } from '@/core/json/is_uuid'

/**
 * Returns the id of the payment whose page leads back to the application with this link; null for any other link. The
 * link is read as text, because browsers disagree about the host of such a URL.
 */
export function readPaymentReturnLink({ href }: URL): string | null {
  const [, query] = /^tavora:\/\/payments\/return\?([^#]*)$/.exec(href) ?? []
  const [payment, ...others] = new URLSearchParams(query).getAll('payment')
  return payment !== undefined && others.length === 0 && isUuid(payment) ? payment.toLowerCase() : null
}

/** Reads the payment's id from an order's payment reference, where it may lack its hyphens; null if there is none. */
export function receiptPaymentId(reference: string | null): string | null {
  const id = (reference ?? '').toLowerCase()
  const hyphenated = id.length === 32 ? id.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-') : id
  return isUuid(hyphenated) ? hyphenated : null
}
