import { ForbiddenFailure, UnansweredFailure } from '@/core/errors/failure'
import type { TextKey } from '@/core/texts/text_table'
import type {
  SportsMemberDetails,
  SportsProfileEdit,
  SportsRoleDetails,
} from '@/domain/sports_profile/sports_workspace_profile'
import type { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export type SportsProfileSettingsState =
  | { readonly status: 'loading' }
  /** There is no form, because saving it would overwrite the details that could not be loaded. */
  | { readonly status: 'failed'; readonly messageKey: TextKey }
  | {
      readonly status: 'ready'
      /** Null when nothing has been written yet. */
      readonly details: SportsRoleDetails | null
      /** The coach of an athlete; null while that is unknown, and for users who are coaches themselves. */
      readonly coach: Pick<SportsMemberDetails, 'currentMentorId' | 'currentMentorName'> | null
      readonly isSaving: boolean
      /** A save got no answer, so the service may have other details than these. */
      readonly isChangeOpen: boolean
    }

/** In milliseconds: how long it may take until all services know of a new membership. */
const preparation = 3000

/** What the account's user writes about themselves in one workspace. */
export class SportsProfileSettingsCubit extends Cubit<SportsProfileSettingsState, Notice> {
  constructor(
    private readonly userId: string,
    private readonly workspace: Pick<UserWorkspace, 'categoryId' | 'role'>,
    /** Its requests are sent on behalf of the account. */
    private readonly profiles: Pick<
      WorkspaceProfileRepository,
      'getMyProfile' | 'getProfile' | 'upsertProfile'
    >,
    /** Asks the service again whether the account belongs to the workspace. */
    private readonly isMember: () => Promise<boolean>,
  ) {
    super({ status: 'loading' })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    this.emit({ status: 'loading' })
    const { categoryId, role } = this.workspace
    const answer = await this.profiles.getMyProfile(categoryId)
    if (!wanted()) return
    if (answer.ok) {
      const { member = null, mentor = null } = answer.value ?? {}
      const details = role === 'mentor' ? mentor : member
      const coach = role === 'member' ? member : null
      this.emit({ status: 'ready', details, coach, isSaving: false, isChangeOpen: false })
      if (role === 'member' && !coach) await this.findCoach(wanted)
      return
    }
    const isRefused = answer.failure instanceof ForbiddenFailure
    const messageKey = isRefused ? await this.explainRefusal(wanted) : answer.failure.messageKey
    if (wanted()) this.emit({ status: 'failed', messageKey })
  }

  /** Returns whether the details were saved. */
  readonly save = async (edit: Omit<SportsProfileEdit, 'categoryId' | 'role'>): Promise<boolean> => {
    const { state } = this
    if (state.status !== 'ready' || state.isSaving) return false
    const wanted = this.begin('save')
    this.patch({ isSaving: true })
    const { categoryId, role } = this.workspace
    const saved = await this.profiles.upsertProfile({ ...edit, categoryId, role })
    if (!wanted()) return false
    const isUnanswered = !saved.ok && saved.failure instanceof UnansweredFailure
    this.patch({ isSaving: false, isChangeOpen: state.isChangeOpen || isUnanswered })
    if (!saved.ok) this.announce(errorNotice(saved.failure))
    return saved.ok
  }

  /** Athletes who have not written anything yet can have a coach, whom only their public profile names. */
  private async findCoach(wanted: () => boolean): Promise<void> {
    const answer = await this.profiles.getProfile(this.userId, this.workspace.categoryId)
    if (answer.ok && wanted()) this.patch({ coach: answer.value.member })
  }

  private async explainRefusal(wanted: () => boolean): Promise<TextKey> {
    await wait(preparation)
    const isMember = wanted() && (await this.isMember())
    return isMember ? 'label.workspace_access_provisioning' : 'label.workspace_access_denied'
  }
}
