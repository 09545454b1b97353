import { codeOf, type Failure, NetworkFailure } from '@/core/errors/failure'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { type WorkspaceCategory, withDescendants } from '@/domain/workspace/workspace_category'
import {
  billingPeriodValues,
  type WorkspaceBillingPeriod,
  type WorkspaceOrder,
  type WorkspacePricingPreview,
} from '@/domain/workspace/workspace_order'
import type { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { Cubit } from '@/platform/state_holders/cubit'

export interface WorkspaceOrderState {
  /** The sports that can be joined; null until they are known. */
  readonly categories: readonly WorkspaceCategory[] | null
  readonly categoriesFailure: Failure | null
  /** What is chosen all stands below one of the top categories. */
  readonly rootCategoryId: string | null
  readonly selectedCategoryIds: readonly string[]
  readonly billingPeriod: WorkspaceBillingPeriod
  readonly discountCode: string
  readonly price: WorkspacePricingPreview | null
  readonly progress: 'choosing' | 'pricing' | 'ordering' | 'ordered'
  /** Why there is no price or no order. */
  readonly failure: Failure | null
}

export type WorkspaceOrderEffect = { ordered: WorkspaceOrder } | { refused: Failure }

interface WorkspaceOrderSources {
  /** Of the account. */
  orders: Pick<WorkspaceRepository, 'getCategoryTree' | 'previewPricing' | 'createRequest'>
  role: WorkspaceRoleType
  /** A sport that is chosen already. */
  categoryId: string | undefined
  /** Also when the page has gone by then, or only the answer may have been lost. */
  onOrdered: () => void
}

/** While somebody types or tries one period after the other, the service is not asked. */
const pause = 400

/** Somebody takes up a role in a sport: what it shall be, what it costs, and the order. */
export class WorkspaceOrderCubit extends Cubit<WorkspaceOrderState, WorkspaceOrderEffect> {
  /** Names the choice: who orders again after an answer was lost gets the first order. */
  private idempotencyKey = crypto.randomUUID()
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly sources: WorkspaceOrderSources) {
    super({
      categories: null,
      categoriesFailure: null,
      rootCategoryId: null,
      selectedCategoryIds: [],
      billingPeriod: 'monthly',
      discountCode: '',
      price: null,
      progress: 'choosing',
      failure: null,
    })
    this.own(() => clearTimeout(this.timer))
  }

  readonly loadCategories = async (): Promise<void> => {
    const wanted = this.begin('categories')
    this.patch({ categoriesFailure: null })
    const answer = await this.sources.orders.getCategoryTree()
    if (!wanted()) return
    if (!answer.ok) return this.patch({ categoriesFailure: answer.failure })
    this.patch({ categories: answer.value })
    const { categoryId } = this.sources
    const root = answer.value.find((top) =>
      withDescendants([top]).some(({ id, isSelectable }) => isSelectable && id === categoryId),
    )
    if (root && categoryId && this.state.selectedCategoryIds.length === 0) this.toggle(root.id, categoryId)
  }

  readonly toggle = (rootCategoryId: string, categoryId: string): void => {
    const selected = rootCategoryId === this.state.rootCategoryId ? this.state.selectedCategoryIds : []
    this.change({
      rootCategoryId,
      selectedCategoryIds: selected.includes(categoryId)
        ? selected.filter((id) => id !== categoryId)
        : [...selected, categoryId],
    })
  }

  readonly choosePeriod = (billingPeriod: WorkspaceBillingPeriod): void => {
    this.change({ billingPeriod })
    this.askPriceSoon()
  }

  readonly writeDiscountCode = (text: string): void => {
    this.change({ discountCode: text.trim() })
    this.askPriceSoon()
  }

  readonly askPrice = async (): Promise<void> => {
    const request = this.request()
    if (!request) return
    clearTimeout(this.timer)
    const wanted = this.begin('price')
    this.patch({ progress: 'pricing', failure: null })
    const answer = await this.sources.orders.previewPricing(request)
    if (!wanted()) return
    this.patch(
      answer.ok
        ? { progress: 'choosing', price: answer.value }
        : { progress: 'choosing', failure: answer.failure },
    )
  }

  readonly order = async (): Promise<void> => {
    const { price, progress, billingPeriod } = this.state
    const request = this.request()
    const isPriced = price?.billingPeriod === billingPeriodValues[billingPeriod]
    if (!request || !isPriced || progress !== 'choosing') return
    clearTimeout(this.timer)
    const wanted = this.begin('price')
    this.patch({ progress: 'ordering', failure: null })
    const answer = await this.sources.orders.createRequest(request)
    if (answer.ok || answer.failure instanceof NetworkFailure) this.sources.onOrdered()
    if (!wanted()) return
    if (answer.ok) {
      this.patch({ progress: 'ordered' })
      return this.announce({ ordered: answer.value })
    }
    this.patch({ progress: 'choosing' })
    this.announce({ refused: answer.failure })
    if (!isPriceChange(answer.failure)) return
    // Nobody shall order at a price that they have not seen.
    this.patch({ price: null })
    await this.askPrice()
  }

  private change(choice: Partial<WorkspaceOrderState>): void {
    this.idempotencyKey = crypto.randomUUID()
    clearTimeout(this.timer)
    this.begin('price')
    this.patch({ ...choice, price: null, progress: 'choosing', failure: null })
  }

  private askPriceSoon(): void {
    this.timer = setTimeout(this.askPrice, pause)
  }

  private request() {
    const { rootCategoryId, selectedCategoryIds, billingPeriod, discountCode, price } = this.state
    if (rootCategoryId === null || selectedCategoryIds.length === 0) return null
    return {
      rootCategoryId,
      selectedCategoryIds,
      role: this.sources.role,
      billingPeriod,
      discountCode: discountCode || null,
      idempotencyKey: this.idempotencyKey,
      expectedQuoteToken: price?.quoteToken ?? null,
      expectedAmount: price?.finalAmount ?? null,
    }
  }
}

const isPriceChange = (failure: Failure): boolean => codeOf(failure) === 'workspace.pricing_changed'
