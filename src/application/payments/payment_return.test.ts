import { expect, it } from 'vitest'
import { LaunchLink } from '@/platform/links/launch_link'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { PaymentReturn } from './payment_return'

const paymentId = '0b8f2c1e-9d3a-4f6b-8c7d-123456789abc'
const expected = { accountId: 'me', paymentId, scope: 'workspace:1' }
const receipt = { paymentId, scope: 'workspace:1' }

/** Starts the application, either by itself or with a link that leads to it. */
function open(preferences: MemoryPreferences, link?: string) {
  const address = `https://app.example/${link ? `?link=${encodeURIComponent(link)}` : ''}`
  const page = { location: { href: address }, history: { state: null, replaceState: () => {} } }
  return new PaymentReturn(preferences, new LaunchLink(page))
}

it.each([undefined, `tavora://payments/return?payment=${paymentId}`])(
  'returns the receipt once, and only to the account that has paid, if the application was opened with the link %s',
  async (link) => {
    const preferences = new MemoryPreferences()
    await open(preferences).expect(expected)
    const back = open(preferences, link)
    expect([await back.take('other'), await back.take('other')]).toEqual(['of_another_account', null])
    expect(await open(preferences).take('other')).toBeNull()
    expect(await Promise.all([back.take('me'), back.take('me')])).toEqual([receipt, null])
    expect(await open(preferences).take('me')).toBeNull()
  },
)

it('returns the payment of a link to any account if no payment was expected', async () => {
  const back = open(new MemoryPreferences(), `tavora://payments/return?payment=${paymentId}`)
  expect([await back.take('me'), await back.take('me')]).toEqual([{ paymentId, scope: null }, null])
  expect(await open(new MemoryPreferences(), 'tavora://elsewhere').take('me')).toBeNull()
})
