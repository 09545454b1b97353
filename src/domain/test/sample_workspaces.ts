import { type UserWorkspace, workspaceIdOf } from '@/domain/workspace/user_workspace'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'
import type { WorkspaceOrder } from '@/domain/workspace/workspace_order'

/** An active membership. Tests set only the fields that matter to them. */
export function sampleWorkspace(given: Partial<UserWorkspace> = {}): UserWorkspace {
  const { categoryId = 'gym', role = 'member' } = given
  return {
    id: workspaceIdOf(categoryId, role),
    rootCategoryId: 'sports',
    groupId: null,
    groupName: null,
    groupNameTranslations: {},
    rootCategoryName: 'ورزش',
    rootCategoryNameTranslations: { en: 'Sports' },
    categoryId,
    name: 'بدنسازی',
    nameTranslations: { en: 'Bodybuilding' },
    latinName: null,
    memberRoleTitleTranslations: {},
    mentorRoleTitleTranslations: {},
    memberRoleTitle: 'ورزشکار',
    mentorRoleTitle: 'مربی',
    role,
    isActive: true,
    isExpired: null,
    periodEndUtc: new Date('2026-03-01T00:00:00Z'),
    ...given,
  }
}

/** A sport, or a group of sports if `children` are given. */
export function sampleCategory(id: string, given: Partial<WorkspaceCategory> = {}): WorkspaceCategory {
  return {
    id,
    name: id,
    nameTranslations: {},
    latinName: '',
    description: '',
    descriptionTranslations: {},
    isSelectable: !given.children,
    groupId: null,
    groupName: null,
    groupNameTranslations: {},
    children: [],
    ...given,
  }
}

/** An order that waits for its payment. */
export function sampleOrder(given: Partial<WorkspaceOrder> = {}): WorkspaceOrder {
  return {
    requestId: 'o1',
    finalAmount: 480_000,
    requiresPayment: true,
    status: 'PendingPayment',
    expiresAtUtc: new Date(100_000),
    categoryIds: [],
    categoryNames: [],
    billingPeriod: 1,
    paymentState: null,
    paymentReference: null,
    canCancel: true,
    minimumPaymentStartWindowSeconds: 60,
    ...given,
  }
}
