import {
  anyNumber,
  anyText,
  enveloped,
  filledText,
  isTrue,
  objectInEitherCase,
  orNull,
  text,
} from '@/core/json/json_reader'
import { type Page, page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { OrderFilter, WorkoutOrder } from '@/domain/workout/orders/workout_order'
import { done, findOnPages, type OpenChanges } from '@/infrastructure/http/open_changes'
import { fitnessService } from '@/infrastructure/http/service_addresses'
import { assignmentStatus } from '../assignments/workout_assignment_dto'

const readOrder = objectInEitherCase<WorkoutOrder>((field) => ({
  id: field('id', anyText),
  name: field('name', anyText, ''),
  status: field('status', anyText, ''),
  assignmentStatus: field('assignmentStatus', assignmentStatus, null),
  lastPaymentOutcome: field('lastPaymentOutcome', filledText, null),
  amount: field('amount', orNull(anyNumber), null),
  commissionAmount: field('commissionAmount', orNull(anyNumber), null),
  coachNetAmount: field('coachNetAmount', orNull(anyNumber), null),
  canPay: field('canPay', isTrue),
  canCancel: field('canCancel', isTrue),
  paymentReference: field('paymentReference', filledText, null),
  athleteId: field('athleteId', filledText, null),
}))

const readPaymentIntent = objectInEitherCase((field) => field('paymentIntent', text))

export class WorkoutOrderRemoteDataSource {
  constructor(
    private readonly http: AppHttpClient,
    private readonly changes: OpenChanges,
  ) {}

  async list({ role, ...filter }: OrderFilter, cursor: string | null): Promise<Page<WorkoutOrder>> {
    const response = await this.http.get(fitnessService`Workouts/orders/page`, {
      query: { scope: role, pageSize: 20, ...filter, cursor },
    })
    return response.read(enveloped(page(readOrder), 'data'))
  }

  async createPaymentIntent(orderId: string): Promise<string> {
    const response = await this.http.post(fitnessService`Workouts/orders/${orderId}/payment-intent`, {
      ifUnanswered: 'nothingChanged',
    })
    return response.read(enveloped(readPaymentIntent, 'data'))
  }

  async cancel(orderId: string): Promise<void> {
    await this.changes.makeOnce({
      name: `workout-order/${orderId}/cancel`,
      wanted: {},
      isPersonal: false,
      send: async () => {
        await this.http.post(fitnessService`Workouts/orders/${orderId}/cancel`, { ifUnanswered: 'leaveOpen' })
      },
      find: async () => {
        // The filter also finds open orders of which only the last payment was cancelled.
        const cancelled = { role: 'member', status: 'Cancelled' } as const
        const order = await findOnPages(
          null,
          (cursor: string | null) => this.list(cancelled, cursor),
          ({ id, status }) => (id === orderId && status === 'Cancelled' ? id : null),
        )
        return done(order)
      },
    })
  }
}
