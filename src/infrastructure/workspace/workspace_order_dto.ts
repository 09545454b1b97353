import {
  anyText,
  boolean,
  dateTime,
  integer,
  isTrue,
  list,
  number,
  object,
  orNull,
  readable,
} from '@/core/json/json_reader'
import {
  type WorkspaceRoleType,
  workspaceRoleOf,
  workspaceRoleValues,
} from '@/domain/workspace/user_workspace'
import {
  billingPeriodValues,
  isPending,
  type WorkspaceOrder,
  type WorkspacePricingItem,
  type WorkspacePricingPreview,
  type WorkspaceRequestParams,
} from '@/domain/workspace/workspace_order'
import { translations } from './workspace_dto'

/** The same body is sent to ask for a price and to place an order. */
export function requestToJson(request: WorkspaceRequestParams) {
  return {
    rootCategoryId: request.rootCategoryId,
    selectedCategoryIds: request.selectedCategoryIds,
    role: workspaceRoleValues[request.role],
    billingPeriod: billingPeriodValues[request.billingPeriod],
    discountCode: request.discountCode,
    expectedQuoteToken: request.expectedQuoteToken ?? undefined,
    idempotencyKey: request.idempotencyKey,
  }
}

const readPricingItem = object<WorkspacePricingItem>((field) => ({
  categoryId: field('categoryId', anyText, ''),
  categoryName: field('categoryName', anyText, ''),
  categoryNameTranslations: field('categoryNameTranslations', translations, {}),
  groupId: field('groupId', anyText, null),
  groupName: field('groupName', anyText, null),
  groupNameTranslations: field('groupNameTranslations', translations, {}),
  existingPeriodEndUtc: field('existingPeriodEndUtc', orNull(dateTime), null),
  finalPrice: field('finalPrice', number, 0),
}))

export const readPricingPreview = object<WorkspacePricingPreview>((field) => ({
  quoteToken: field('quoteToken', anyText, null),
  role: workspaceRoleOf(field('role', integer, 1)),
  billingPeriod: field('billingPeriod', integer, 1),
  originalAmount: field('originalAmount', number, 0),
  finalAmount: field('finalAmount', number, 0),
  currency: field('currency', anyText, 'IRT'),
  requiresPayment: field('requiresPayment', boolean, false),
  items: field('items', list(readPricingItem), []),
  appliedRules: field('appliedRules', list(anyText), []),
}))

export const readCreatedOrder = object<WorkspaceOrder>((field) => ({
  requestId: field('requestId', anyText, ''),
  finalAmount: field('finalAmount', number, 0),
  requiresPayment: field('requiresPayment', boolean, false),
  status: field('status', anyText, ''),
  expiresAtUtc: field('expiresAtUtc', orNull(dateTime), null),
  categoryIds: [],
  categoryNames: [],
  billingPeriod: null,
  paymentState: null,
  paymentReference: null,
  canCancel: false,
  minimumPaymentStartWindowSeconds: null,
}))

export const readListedOrder = object<WorkspaceOrder & { role: WorkspaceRoleType }>((field) => {
  const order = {
    requestId: field('requestId', anyText, ''),
    finalAmount: field('finalAmount', number, 0),
    requiresPayment: false,
    status: field('status', anyText, ''),
    expiresAtUtc: field('expiresAtUtc', orNull(dateTime), null),
    categoryIds: field('items', readable(object((item) => item('categoryId', anyText, ''))), []),
    categoryNames: field('items', readable(object((item) => item('categoryName', anyText, ''))), []),
    role: workspaceRoleOf(field('role', integer, 1)),
    billingPeriod: field('billingPeriod', integer, 1),
    paymentState: field('paymentState', anyText, null),
    paymentReference: field('paymentReference', anyText, null),
    canCancel: field('canCancel', isTrue, false),
    minimumPaymentStartWindowSeconds: field('minimumPaymentStartWindowSeconds', integer, null),
  }
  return { ...order, requiresPayment: isPending(order) && order.finalAmount > 0 }
})
