import { it } from 'vitest'
import { sampleCategory, sampleOrder } from '@/domain/test/sample_workspaces'
import type { WorkspaceRequestParams } from '@/domain/workspace/workspace_order'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { WorkspaceRemoteDataSource } from './workspace_remote_data_source'

const { http, changes, check } = fakeService()
const workspaces = new WorkspaceRemoteDataSource(http, changes, {
  // The device's clock is an hour ahead of the service's.
  told: { ahead: -3_600_000, toldAt: 0 },
})

const request: WorkspaceRequestParams = {
  rootCategoryId: 'sports',
  selectedCategoryIds: ['run'],
  role: 'mentor',
  billingPeriod: 'yearly',
  discountCode: null,
  idempotencyKey: 'k1',
  expectedQuoteToken: null,
  expectedAmount: null,
}
const sentRequest = {
  rootCategoryId: 'sports',
  selectedCategoryIds: ['run'],
  role: 2,
  billingPeriod: 3,
  discountCode: null,
  idempotencyKey: 'k1',
}
const run = { id: 'run', name: 'run', isSelectable: true }
const order = sampleOrder({
  requestId: 'r1',
  finalAmount: 10,
  expiresAtUtc: null,
  billingPeriod: null,
  canCancel: false,
  minimumPaymentStartWindowSeconds: null,
})

it.each<ClientCase>([
  {
    call: async () =>
      (await workspaces.getMyWorkspaces()).map(({ id, rootCategoryId, isActive, isExpired }) => [
        id,
        rootCategoryId,
        isActive,
        isExpired,
      ]),
    request: 'GET /workspace/api/MyWorkspaces',
    answer: {
      data: {},
      items: [
        { categoryId: 5, role: 2, status: 'Trial' },
        { categoryId: '5', rootCategoryId: 'sports', role: 1, status: 'Expired', periodEndUtc: 'soon' },
        { categoryId: 'run', role: 7, status: 'Suspended' },
      ],
    },
    result: [
      ['5:mentor', '5', true, false],
      ['5:member', 'sports', false, true],
      ['run:member', 'run', false, false],
    ],
  },
  {
    call: () => workspaces.getCategoryTree(),
    request: 'GET /workspace/api/WorkspaceCategories/Catalog',
    answer: [
      { id: 'food', latinName: 'food' },
      {
        id: 'sports',
        name: 'sports',
        latinName: 'sport',
        groups: [{ id: 'g1', name: 'Endurance', nameTranslations: [], categories: [run, 'damaged'] }],
        children: [{ id: 'old' }],
      },
    ],
    result: [
      sampleCategory('sports', {
        latinName: 'sport',
        children: [sampleCategory('run', { groupId: 'g1', groupName: 'Endurance' })],
      }),
    ],
  },
  {
    call: () => workspaces.createRequest(request),
    request: 'POST /workspace/api/WorkspaceRequests',
    body: sentRequest,
    answer: {
      data: [1],
      result: { requestId: 'r1', finalAmount: 10, requiresPayment: true, status: 'PendingPayment' },
    },
    result: order,
  },
  {
    call: async () => (await workspaces.previewPricing({ ...request, expectedQuoteToken: 'q1' })).currency,
    request: 'POST /workspace/api/WorkspaceRequests/PreviewPricing',
    body: { ...sentRequest, expectedQuoteToken: 'q1' },
    answer: {},
    result: 'IRT',
  },
  {
    call: () => workspaces.getMyRequests(),
    request: 'GET /workspace/api/WorkspaceRequests/My',
    answer: [
      {
        requestId: 'r1',
        finalAmount: 10,
        status: 'PendingPayment',
        expiresAtUtc: '2025-03-10T12:00:00Z',
        canCancel: 'yes',
        items: [{ categoryId: 3, categoryName: 'run' }],
      },
    ],
    result: [
      {
        ...order,
        expiresAtUtc: new Date('2025-03-10T13:00:00Z'),
        categoryIds: ['3'],
        categoryNames: ['run'],
        role: 'member',
        billingPeriod: 1,
      },
    ],
  },
  {
    call: () => workspaces.getOpenRequestCount(),
    request: 'GET /workspace/api/WorkspaceRequests/My/open-count',
    answer: { data: { count: 3 } },
    result: 3,
  },
  {
    call: () => workspaces.getOpenRequestCount(),
    request: 'GET /workspace/api/WorkspaceRequests/My/open-count',
    answer: { count: -1 },
    error: 'Invalid workspace request count',
  },
  {
    call: () => workspaces.cancelRequest('a/b'),
    request: 'POST /workspace/api/WorkspaceRequests/a%2Fb/cancel',
    status: 204,
    result: undefined,
  },
  {
    call: () => workspaces.createPaymentIntent('r1'),
    request: 'POST /workspace/api/WorkspaceRequests/r1/payment-intent',
    body: {},
    answer: { data: { paymentIntent: 'i1' } },
    result: 'i1',
  },
])('$request', check)
