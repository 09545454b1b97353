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
  /** The top category below which all selected ones are; null before the first choice. */
  readonly rootCategoryId: string | null
  readonly selectedCategoryIds: readonly string[]
  readonly billingPeriod: WorkspaceBillingPeriod
  readonly discountCode: string
  readonly price: WorkspacePricingPreview | null
  readonly progress: 'choosing' | 'pricing' | 'ordering' | 'ordered'
  /** Why the last request for a price failed. */
  readonly failure: Failure | null
}

export type WorkspaceOrderEffect = { ordered: WorkspaceOrder } | { refused: Failure }

interface WorkspaceOrderSources {
  /** Sends its requests on behalf of the account. */
  orders: Pick<WorkspaceRepository, 'getCategoryTree' | 'previewPricing' | 'createRequest'>
  role: WorkspaceRoleType
  /** A sport that is selected from the start. */
  categoryId: string | undefined
  /**
   * Called when an order was placed, even if the page was closed meanwhile. Also called after a network failure,
   * because the order may have been placed then.
   */
  onOrdered: () => void
}

/** In milliseconds: how long the user has to pause after typing or choosing a period, before the price is requested. */
const pause = 400

/**
 * An order for memberships in one role: holds the user's choices and their price, and sends the order to the service.
 */
export class WorkspaceOrderCubit extends Cubit<WorkspaceOrderState, WorkspaceOrderEffect> {
  /** Identifies the present choices. If the answer to an order was lost, ordering again returns the same order. */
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
    // The user has to see the new price before they can order again.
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
