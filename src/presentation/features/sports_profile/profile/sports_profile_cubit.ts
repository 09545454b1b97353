import type { RequestAnswer, SettleRequest } from '@/application/sports_profile/settle_request_use_cases'
import type { Failure } from '@/core/errors/failure'
import { mapResult, type Result } from '@/core/errors/result'
import { rolesOf, type SportsWorkspaceProfile } from '@/domain/sports_profile/sports_workspace_profile'
import type { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import {
  relationshipOf,
  type WorkspaceRelationship,
  type WorkspaceRequestType,
} from '@/domain/sports_profile/workspace_relationship'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { type WorkspaceCategory, withDescendants } from '@/domain/workspace/workspace_category'
import type { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice } from '@/presentation/shared/notices/notice'
import { type RelationshipReport, reportOf } from '../relationship/relationship_report'

export interface SportsProfileState {
  /** The sport in question; null for somebody who belongs to none. */
  readonly categoryId: string | null
  readonly profile: SportsWorkspaceProfile | null
  readonly isLoading: boolean
  /** Why there is no profile. */
  readonly failure: Failure | null
  /** Which side of the user the viewer has chosen to see. */
  readonly role: WorkspaceRoleType | null
  /** Something is being asked, accepted or ended. */
  readonly isActing: boolean
  /** The names of all sports, where they were needed. */
  readonly directory: ReadonlyMap<string, WorkspaceCategory>
}

/** The side that is on screen; null for somebody who is neither athlete nor coach there. */
export function shownRoleOf({ profile, role }: SportsProfileState): WorkspaceRoleType | null {
  const roles = profile ? rolesOf(profile) : []
  return roles.find((each) => each === role) ?? roles[0] ?? null
}

interface SportsProfileSources {
  /** Both on behalf of the viewer. */
  profiles: Pick<WorkspaceProfileRepository, 'getProfile' | 'sendRelationshipRequest' | 'endRelationship'>
  sports: Pick<WorkspaceRepository, 'getDirectory'>
  settle: SettleRequest
}

/** What can be done next, the service says. */
const ended = { sendAllowed: false }

const statusAfter = { accepted: 'active', rejected: 'rejected', cancelled: 'cancelled' } as const

/** Who somebody is in their sports, and what the viewer has to do with them there. */
export class SportsProfileCubit extends Cubit<SportsProfileState, RelationshipReport> {
  constructor(
    private readonly userId: string,
    shown: { categoryId: string | null; role: WorkspaceRoleType | null },
    private readonly sources: SportsProfileSources,
  ) {
    super({
      ...shown,
      profile: null,
      isLoading: shown.categoryId !== null,
      failure: null,
      isActing: false,
      directory: new Map(),
    })
  }

  /** What is shown stays until the answer is there, and when there is none. */
  readonly load = async (): Promise<void> => {
    // What is being done ends with a look of its own, by which it is judged.
    if (this.state.isActing) return
    const answer = await this.ask()
    if (!answer || answer.ok) return
    if (this.state.profile) this.announce(errorNotice(answer.failure))
    else this.patch({ failure: answer.failure })
  }

  readonly showSport = async (categoryId: string): Promise<void> => {
    if (categoryId === this.state.categoryId) return
    // What was begun in the other sport is no longer reported.
    this.begin('act')
    this.patch({ categoryId, profile: null, role: null, isActing: false })
    await this.load()
  }

  readonly showRole = (role: WorkspaceRoleType): void => this.patch({ role })

  /** For sports of which nobody has told the name. */
  readonly loadDirectory = async (): Promise<void> => {
    const wanted = this.begin('directory')
    const answer = await this.sources.sports.getDirectory()
    if (!wanted() || !answer.ok) return
    const directory = new Map(withDescendants(answer.value).map((category) => [category.id, category]))
    this.patch({ directory })
  }

  readonly sendRequest = (type: WorkspaceRequestType): Promise<void> =>
    this.act(type, ({ userId: targetUserId, categoryId }) =>
      this.sources.profiles.sendRelationshipRequest({ targetUserId, categoryId, type }),
    )

  readonly end = async (type: WorkspaceRequestType): Promise<void> => {
    const relationshipId = this.state.profile?.relationships[type].relationshipId
    if (!relationshipId) return
    await this.act(type, async ({ categoryId }) =>
      mapResult(await this.sources.profiles.endRelationship(relationshipId, categoryId), () =>
        relationshipOf('none', ended),
      ),
    )
  }

  /** Of the request that is open between the two. */
  readonly answer = async (type: WorkspaceRequestType, answer: RequestAnswer): Promise<void> => {
    const { profile } = this.state
    const { status, requestId } = profile?.relationships[type] ?? {}
    if (!profile || !requestId || status !== (answer === 'cancelled' ? 'outgoingPending' : 'incomingPending'))
      return
    const wanted = this.beginAct()
    if (!wanted) return
    const { categoryId } = profile
    const settled = await this.sources.settle({ requestId, categoryId, answer, isCurrent: wanted })
    if (!wanted()) return
    this.announce(reportOf(answer, settled))
    if (settled.ok && settled.value.outcome === 'done') {
      this.setRelationship(type, relationshipOf(statusAfter[answer], ended))
    }
    await this.ask()
    if (wanted()) this.patch({ isActing: false })
  }

  private async act(
    type: WorkspaceRequestType,
    change: (profile: SportsWorkspaceProfile) => Promise<Result<WorkspaceRelationship>>,
  ): Promise<void> {
    const { profile } = this.state
    const wanted = profile && this.beginAct()
    if (!wanted) return
    const changed = await change(profile)
    if (!wanted()) return
    if (changed.ok) this.setRelationship(type, changed.value)
    await this.ask()
    if (!wanted()) return
    this.patch({ isActing: false })
    if (!changed.ok) this.announce(errorNotice(changed.failure))
  }

  private setRelationship(type: WorkspaceRequestType, relationship: WorkspaceRelationship): void {
    const { profile } = this.state
    if (!profile) return
    const relationships = { ...profile.relationships, [type]: relationship }
    this.patch({ profile: { ...profile, relationships } })
  }

  /** Null while something else is being done. */
  private beginAct(): (() => boolean) | null {
    if (this.state.isActing) return null
    this.patch({ isActing: true })
    return this.begin('act')
  }

  /** Null when the answer is not wanted any more. */
  private async ask(): Promise<Result<SportsWorkspaceProfile> | null> {
    const { categoryId } = this.state
    if (categoryId === null) return null
    const wanted = this.begin('load')
    this.patch({ isLoading: true, failure: null })
    const answer = await this.sources.profiles.getProfile(this.userId, categoryId)
    if (!wanted()) return null
    this.patch({ isLoading: false, ...(answer.ok && { profile: answer.value }) })
    return answer
  }
}
