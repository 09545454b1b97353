import type { RequestAnswer, SettleRequest } from '@/application/sports_profile/settle_request_use_cases'
import { success } from '@/core/errors/result'
import type {
  WorkspaceRelationshipRequest,
  WorkspaceRequestDirection,
} from '@/domain/sports_profile/relationship_request'
import type { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { Cubit } from '@/platform/state_holders/cubit'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { type RelationshipReport, reportOf } from '../relationship/relationship_report'

export type RelationshipRequestsReport =
  | RelationshipReport
  /** An athlete has answered a request. The page then opens the coach's profile, which shows the relationship. */
  | { readonly type: 'answered'; readonly request: WorkspaceRelationshipRequest }

interface RequestSources {
  /** Null if no workspace is open. The lists are empty then. */
  workspace: Pick<UserWorkspace, 'categoryId' | 'rootCategoryId' | 'role'> | null
  /** Called on behalf of the account. */
  profiles: Pick<WorkspaceProfileRepository, 'getRequests'>
  settle: SettleRequest
}

/** The requests that the account has received and sent in one workspace. Another workspace needs a new instance. */
export class RelationshipRequestsCubit extends Cubit<
  { readonly answeringId: string | null },
  RelationshipRequestsReport
> {
  readonly lists: Readonly<
    Record<WorkspaceRequestDirection, PagedCubit<WorkspaceRelationshipRequest, null, number>>
  >

  constructor(private readonly sources: RequestSources) {
    super({ answeringId: null })
    this.lists = { incoming: this.list('incoming'), outgoing: this.list('outgoing') }
  }

  readonly load = async (): Promise<void> => {
    await Promise.all([this.lists.incoming.load(), this.lists.outgoing.load()])
  }

  readonly answer = async (request: WorkspaceRelationshipRequest, answer: RequestAnswer): Promise<void> => {
    if (this.state.answeringId !== null) return
    const { id: requestId, categoryId, direction } = request
    const wanted = this.begin('answer')
    this.patch({ answeringId: requestId })
    const settled = await this.sources.settle({ requestId, categoryId, answer, isCurrent: wanted })
    if (!wanted()) return
    this.patch({ answeringId: null })
    const isSettled = settled.ok && settled.value.outcome !== 'blocked'
    if (isSettled) {
      const list = this.lists[direction]
      list.change(requestId, () => null)
      // Loads again, because the service now counts its pages without the answered request: the next page, which may be
      // loading already, would skip a request.
      if (list.state.hasMore || list.state.loading) void list.load()
    }
    this.announce(reportOf(answer, settled))
    if (isSettled && answer !== 'cancelled' && this.sources.workspace?.role === 'member') {
      this.announce({ type: 'answered', request })
    }
  }

  private list(direction: WorkspaceRequestDirection) {
    const { workspace, profiles } = this.sources
    const list = new PagedCubit<WorkspaceRelationshipRequest, null, number>({
      query: null,
      keyOf: ({ id }) => id,
      compare: (one, other) => timeOf(other) - timeOf(one),
      fetch: async (_, page) => {
        if (!workspace) return success({ items: [], next: null })
        const { role, categoryId, rootCategoryId } = workspace
        return profiles.getRequests({ role, direction, categoryId: categoryId || rootCategoryId }, page ?? 1)
      },
    })
    this.own(() => list.close())
    return list
  }
}

/** Returns 0 for requests without a date, so that they come last. */
const timeOf = ({ requestedAt }: WorkspaceRelationshipRequest): number => requestedAt?.getTime() ?? 0
