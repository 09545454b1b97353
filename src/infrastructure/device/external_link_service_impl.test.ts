import { expect, it } from 'vitest'
import { ExternalLinkServiceImpl } from './external_link_service_impl'

function open(use: 'links' | 'payments', address: string, canOpen = true) {
  const launched: string[] = []
  const service = new ExternalLinkServiceImpl(use, {
    openWindow: (url) => launched.push(`window ${url}`) > 0,
    leaveTo: (url) => launched.push(`here ${url}`),
  })
  return service.open(address, { canOpen: () => canOpen }).then((opened) => ({ opened, launched }))
}

it.each([
  { address: 'https://example.com/a?b=1', links: 'window', payments: 'here' },
  { address: 'http://example.com/', links: 'window', payments: 'here' },
  { address: 'mailto:help@example.com', links: 'here', payments: null },
  { address: 'tel:+982100000000', links: 'here', payments: null },
  { address: 'bazaar://details?id=app', links: 'here', payments: null },
  { address: 'javascript:alert(1)', links: null, payments: null },
  { address: ' JavaScript:alert(1)', links: null, payments: null },
  { address: 'data:text/html,<script>alert(1)</script>', links: null, payments: null },
  { address: 'blob:https://example.com/1', links: null, payments: null },
  { address: 'intent://scan#Intent;end', links: null, payments: null },
  { address: 'https://', links: null, payments: null },
  { address: '/chat', links: null, payments: null },
  { address: '', links: null, payments: null },
])('opens "$address" as a link: $links, as a payment: $payments', async ({ address, links, payments }) => {
  const answer = (way: string | null) => ({
    opened: way !== null,
    launched: way ? [`${way} ${address}`] : [],
  })
  expect(await open('links', address)).toEqual(answer(links))
  expect(await open('payments', address)).toEqual(answer(payments))
  expect(await open('payments', address, false)).toEqual(answer(null))
})
