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
  /** The sport that is shown; null if the user has none. */
  readonly categoryId: string | null
  readonly profile: SportsWorkspaceProfile | null
  readonly isLoading: boolean
  /** Why no profile could be loaded. */
  readonly failure: Failure | null
  /** The role in which the viewer wants to see the user; null for the first one that the user has. */
  readonly role: WorkspaceRoleType | null
  /** A request is being sent or answered, or a relationship is being ended. */
  readonly isActing: boolean
  /** All sports by their ids; empty unless their names were needed. */
  readonly directory: ReadonlyMap<string, WorkspaceCategory>
}

/** Returns the role that is shown. Null while there is no profile, or if the user has no role in this sport. */
export function shownRoleOf({ profile, role }: SportsProfileState): WorkspaceRoleType | null {
  const roles = profile ? rolesOf(profile) : []
  return roles.find((each) => each === role) ?? roles[0] ?? null
}

interface SportsProfileSources {
  /** The requests of `profiles` and `sports` are sent on behalf of the viewer. */
  profiles: Pick<WorkspaceProfileRepository, 'getProfile' | 'sendRelationshipRequest' | 'endRelationship'>
  sports: Pick<WorkspaceRepository, 'getDirectory'>
  settle: SettleRequest
}

/** Allows no new request until the service has said what is possible next. */
const ended = { sendAllowed: false }

const statusAfter = { accepted: 'active', rejected: 'rejected', cancelled: 'cancelled' } as const

/** The profile of a user in one of their sports. Also sends and answers requests, and ends relationships. */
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

  /** Loads the profile. The present one stays until the answer comes, and also if loading fails. */
  readonly load = async (): Promise<void> => {
    // The running action loads the profile itself at its end, to show its result.
    if (this.state.isActing) return
    const answer = await this.ask()
    if (!answer || answer.ok) return
    if (this.state.profile) this.announce(errorNotice(answer.failure))
    else this.patch({ failure: answer.failure })
  }

  readonly showSport = async (categoryId: string): Promise<void> => {
    if (categoryId === this.state.categoryId) return
    // Results of actions that were begun in the other sport are no longer reported.
    this.begin('act')
    this.patch({ categoryId, profile: null, role: null, isActing: false })
    await this.load()
  }

  readonly showRole = (role: WorkspaceRoleType): void => this.patch({ role })

  /** Loads the directory of all sports, to find the names that are missing. */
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

  /** Answers or cancels the open request between the viewer and the user. */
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

  /** Returns null while another action is running. */
  private beginAct(): (() => boolean) | null {
    if (this.state.isActing) return null
    this.patch({ isActing: true })
    return this.begin('act')
  }

  /** Loads the profile. Returns null without a sport, or if the answer is no longer wanted. */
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
