import type { Result } from '@/core/errors/result'
import type { UserWorkspace } from './user_workspace'
import type { WorkspaceCategory } from './workspace_category'
import type { WorkspaceOrder, WorkspacePricingPreview, WorkspaceRequestParams } from './workspace_order'

/** What the service knows of an account's memberships and their orders. `AccountWorkspaces` keeps the answers. */
export abstract class WorkspaceRepository {
  abstract getMyWorkspaces(): Promise<Result<UserWorkspace[]>>
  /** The sports that can be joined. */
  abstract getCategoryTree(): Promise<Result<WorkspaceCategory[]>>
  /** Everything in which people can be found. */
  abstract getDirectory(): Promise<Result<WorkspaceCategory[]>>

  abstract previewPricing(request: WorkspaceRequestParams): Promise<Result<WorkspacePricingPreview>>
  abstract createRequest(request: WorkspaceRequestParams): Promise<Result<WorkspaceOrder>>
  abstract getMyRequests(): Promise<Result<WorkspaceOrder[]>>
  abstract getOpenRequestCount(): Promise<Result<number>>
  abstract cancelRequest(requestId: string): Promise<Result<void>>
  /** The text with which the order's payment begins. */
  abstract createPaymentIntent(requestId: string): Promise<Result<string>>
}
