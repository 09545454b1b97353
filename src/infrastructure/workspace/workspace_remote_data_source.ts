import { FormatException } from '@/core/exceptions/format_exception'
import { localDay } from '@/core/json/calendar_day'
import { enveloped, envelopedList, type JsonReader, list, object, text } from '@/core/json/json_reader'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'
import {
  isPending,
  type WorkspaceOrder,
  type WorkspacePricingPreview,
  type WorkspaceRequestParams,
} from '@/domain/workspace/workspace_order'
import type { ServiceClock } from '@/infrastructure/device/service_clock'
import { done, type OpenChanges } from '@/infrastructure/http/open_changes'
import { workspaceService } from '@/infrastructure/http/service_addresses'
import { deviceTime } from '@/platform/calendar/device_time'
import { equalValues } from '@/platform/state_holders/equal_values'
import { readCategory, readMyWorkspace } from './workspace_dto'
import { readCreatedOrder, readListedOrder, readPricingPreview, requestToJson } from './workspace_order_dto'

const one = <T>(read: JsonReader<T>) => enveloped(read, 'data', 'result')
const many = <T>(read: JsonReader<T>) => envelopedList(list(read), 'data', 'items', 'result')

const readCount = object((_, { count }) => {
  if (!Number.isInteger(count) || Number(count) < 0)
    throw new FormatException('Invalid workspace request count')
  return Number(count)
})

const ended: ReadonlySet<string> = new Set(['Cancelled', 'Refunded', 'Expired', 'Failed'])

/** Handles memberships in sports, the sports that can be joined, and orders. */
export class WorkspaceRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
    private readonly clock: Pick<ServiceClock, 'told'>,
  ) {}

  async getMyWorkspaces(): Promise<UserWorkspace[]> {
    const response = await this.http.get(workspaceService`MyWorkspaces`)
    return response.read(many(readMyWorkspace))
  }

  async getCategoryTree(): Promise<WorkspaceCategory[]> {
    const response = await this.http.get(workspaceService`WorkspaceCategories/Catalog`)
    return response.read(many(readCategory)).filter(({ latinName }) => latinName === 'sport')
  }

  async getDirectory(): Promise<WorkspaceCategory[]> {
    const response = await this.http.get(workspaceService`WorkspaceCategories/Directory`)
    return response.read(many(readCategory))
  }

  async previewPricing(request: WorkspaceRequestParams): Promise<WorkspacePricingPreview> {
    const response = await this.http.post(workspaceService`WorkspaceRequests/PreviewPricing`, {
      ifUnanswered: 'nothingChanged',
      body: requestToJson(request),
    })
    return response.read(one(readPricingPreview))
  }

  async createRequest(request: WorkspaceRequestParams): Promise<WorkspaceOrder> {
    const { idempotencyKey, expectedQuoteToken, ...choice } = requestToJson(request)
    return this.changes.makeOnce({
      // An account can have one open order for each role.
      name: `membership-order/${request.role}`,
      // The day is included, because the same order on another day is a new one.
      wanted: { ...choice, amount: request.expectedAmount, day: localDay(deviceTime()) },
      isPersonal: false,
      key: idempotencyKey,
      send: async (idempotencyKey) => {
        const response = await this.http.post(workspaceService`WorkspaceRequests`, {
          ifUnanswered: 'sendAgain',
          body: requestToJson({ ...request, idempotencyKey }),
        })
        return response.read(one(readCreatedOrder))
      },
      isOver: ({ status }) => ended.has(status),
      wasDone: async ({ selectedCategoryIds, billingPeriod, amount }) =>
        (await this.getMyRequests()).some(
          (order) =>
            isPending(order) &&
            order.role === request.role &&
            order.billingPeriod === billingPeriod &&
            order.finalAmount === amount &&
            equalValues(order.categoryIds.toSorted(), list(text)(selectedCategoryIds).toSorted()),
        ),
      refusal: 'workspace.open_order_exists',
    })
  }

  /**
   * Converts the deadlines to the device's clock. Otherwise users whose phone has a wrong date might be unable to pay.
   */
  async getMyRequests() {
    const response = await this.http.get(workspaceService`WorkspaceRequests/My`)
    const { ahead } = this.clock.told
    return response.read(many(readListedOrder)).map((order) => ({
      ...order,
      expiresAtUtc: order.expiresAtUtc && new Date(order.expiresAtUtc.getTime() - ahead),
    }))
  }

  async getOpenRequestCount(): Promise<number> {
    const response = await this.http.get(workspaceService`WorkspaceRequests/My/open-count`)
    return response.read(one(readCount))
  }

  async cancelRequest(requestId: string): Promise<void> {
    await this.changes.makeOnce({
      name: `membership-order/${requestId}`,
      wanted: {},
      isPersonal: false,
      send: async () => {
        await this.http.post(workspaceService`WorkspaceRequests/${requestId}/cancel`, {
          ifUnanswered: 'leaveOpen',
        })
      },
      find: async () => {
        const order = (await this.getMyRequests()).find((one) => one.requestId === requestId)
        return done(order?.status === 'Cancelled')
      },
    })
  }

  async createPaymentIntent(requestId: string): Promise<string> {
    const response = await this.http.post(workspaceService`WorkspaceRequests/${requestId}/payment-intent`, {
      ifUnanswered: 'nothingChanged',
      body: {},
    })
    return response.read(one(object((field) => field('paymentIntent', text))))
  }
}
