import type { Result } from '@/core/errors/result'
import type { UserWorkspace } from './user_workspace'
import type { WorkspaceCategory } from './workspace_category'
import type { WorkspaceOrder, WorkspacePricingPreview, WorkspaceRequestParams } from './workspace_order'

/** The account's memberships and their orders at the workspace service. `AccountWorkspaces` caches the memberships. */
export abstract class WorkspaceRepository {
  abstract getMyWorkspaces(): Promise<Result<UserWorkspace[]>>
  /** The sports that can be joined. */
  abstract getCategoryTree(): Promise<Result<WorkspaceCategory[]>>
  /** All categories in which people can be found. */
  abstract getDirectory(): Promise<Result<WorkspaceCategory[]>>

  abstract previewPricing(request: WorkspaceRequestParams): Promise<Result<WorkspacePricingPreview>>
  abstract createRequest(request: WorkspaceRequestParams): Promise<Result<WorkspaceOrder>>
  abstract getMyRequests(): Promise<Result<WorkspaceOrder[]>>
  abstract getOpenRequestCount(): Promise<Result<number>>
  abstract cancelRequest(requestId: string): Promise<Result<void>>
  /** Returns the payment intent, which the wallet service needs to create the order's payment. */
  abstract createPaymentIntent(requestId: string): Promise<Result<string>>
}
