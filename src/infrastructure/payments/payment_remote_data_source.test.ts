import { expect, it } from 'vitest'
import type { ClientInstallation } from '@/domain/device/client_installation_provider'
import type { StoreBilling } from '@/domain/payments/store_billing'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { CheckoutContextProvider } from './checkout_context_provider'
import { PaymentRemoteDataSource } from './payment_remote_data_source'

const { http, check } = fakeService()
const installation: ClientInstallation = {
  installationId: 'i1',
  clientApp: 'web',
  platform: 'android',
  deviceName: 'phone',
  osVersion: '15',
}
const payments = new PaymentRemoteDataSource(
  http,
  new CheckoutContextProvider({ load: async () => installation }, null),
)
const unreadable = new PaymentRemoteDataSource(
  http,
  new CheckoutContextProvider({ load: () => Promise.reject(new Error('no')) }, null),
)

const request = 'POST /wallet/api/v1/Payments'
const body = {
  paymentIntent: 'i',
  idempotencyKey: 'k',
  checkoutContext: {
    platform: 'Android',
    installation,
    bazaarAvailability: 'NotChecked',
    requestFallback: false,
  },
}
const create = () => payments.create({ paymentIntent: 'i', idempotencyKey: 'k' })
const refused = (checkout: unknown, error: string): ClientCase => ({
  call: create,
  request,
  body,
  answer: { checkout },
  error,
})
const unknownPayment = {
  paymentId: 'p1',
  status: 'unknown',
  redirectUrl: null,
  amount: null,
  refId: null,
  nextCheckAtUtc: null,
  source: null,
}

it.each<ClientCase>([
  {
    call: create,
    request,
    body,
    answer: {
      checkout: { type: 'Redirect' },
      paymentId: 'p1',
      status: 'AwaitingGateway',
      redirectUrl: 'https://gateway.example/1',
      amount: 12000.9,
      refId: 77,
      nextCheckAtUtc: '2025-01-02T03:04:05Z',
      source: '',
    },
    result: {
      paymentId: 'p1',
      status: 'awaitingGateway',
      redirectUrl: 'https://gateway.example/1',
      amount: 12000,
      refId: '77',
      nextCheckAtUtc: new Date('2025-01-02T03:04:05Z'),
      source: null,
    },
  },
  refused({ type: 'Blocked', reason: 'bazaar_approval_pending' }, 'payment.bazaar_approval_pending'),
  refused({ type: 'Blocked' }, 'payment.checkout_blocked'),
  refused({ type: 'Blocked', reason: 'of another kind' }, 'payment.checkout_blocked'),
  refused({ type: 'BazaarPurchase' }, 'payment.bazaar_dynamic_pricing_contract_required'),
  refused({ type: 'Gift' }, "checkout doesn't contain a known type"),
  refused(undefined, "checkout doesn't contain valid JSON object"),
  {
    call: () => payments.create({ paymentIntent: '', idempotencyKey: 'k' }),
    error: 'payment.order_required',
  },
  {
    call: () => unreadable.create({ paymentIntent: 'i', idempotencyKey: 'k' }),
    error: 'payment.installation_state_unavailable',
  },
  {
    call: () => payments.read('p/1'),
    request: 'GET /wallet/api/v1/Payments/p%2F1',
    answer: { paymentId: 'p1', nextCheckAtUtc: 'soon' },
    result: unknownPayment,
  },
  {
    call: () => payments.check('p1'),
    request: 'POST /wallet/api/v1/Payments/p1/check-status',
    answer: { paymentId: 'p1', status: 'SUCCEEDED' },
    result: { ...unknownPayment, status: 'paid' },
  },
  {
    call: () => payments.check('p1'),
    request: 'POST /wallet/api/v1/Payments/p1/check-status',
    status: 404,
    answer: { code: 'errors.not_found' },
    error: 'payment.not_found',
  },
  {
    call: () => payments.findByKey('k'),
    request: 'GET /wallet/api/v1/Payments/by-key?key=k',
    status: 204,
    result: null,
  },
  {
    call: () => payments.findByKey('k'),
    request: 'GET /wallet/api/v1/Payments/by-key?key=k',
    answer: [],
    error: "Response doesn't contain valid JSON object",
  },
])('$request $answer', check)

const store = (connect: StoreBilling['connect'], isInstalled = true) => {
  const calls: string[] = []
  const billing: StoreBilling = {
    isInstalled: async () => isInstalled,
    connect,
    disconnect: async () => void calls.push('disconnect'),
  }
  return { calls, billing }
}

it.each([
  ['NotInstalled', store(() => Promise.reject(new Error('not asked')), false)],
  ['Available', store(async (answer) => answer(true))],
  [
    'TemporarilyUnavailable',
    store(async (answer) => {
      answer(false)
      answer(true)
    }),
  ],
  ['TemporarilyUnavailable', store(() => Promise.reject(new Error('broken')))],
])('reports that the store is %s, and disconnects', async (bazaarAvailability, { calls, billing }) => {
  const context = await new CheckoutContextProvider({ load: async () => installation }, billing).read()
  expect([context, calls]).toEqual([
    {
      platform: 'Android',
      installation,
      bazaarAvailability,
      requestFallback: bazaarAvailability === 'NotInstalled',
    },
    ['disconnect'],
  ])
})
