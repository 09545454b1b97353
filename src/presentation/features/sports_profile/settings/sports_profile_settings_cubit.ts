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
  /** Nothing can be written: saving would replace what could not be read. */
  | { readonly status: 'failed'; readonly messageKey: TextKey }
  | {
      readonly status: 'ready'
      /** Null when nothing has been written yet. */
      readonly details: SportsRoleDetails | null
      /** Of an athlete. */
      readonly coach: Pick<SportsMemberDetails, 'currentMentorId' | 'currentMentorName'> | null
      readonly isSaving: boolean
      /** A saving had no answer, so that these details are perhaps no longer those of the service. */
      readonly isChangeOpen: boolean
    }

/** In milliseconds. A new membership takes that long to be known everywhere. */
const preparation = 3000

/** What the account's user tells of themselves in one workspace. */
export class SportsProfileSettingsCubit extends Cubit<SportsProfileSettingsState, Notice> {
  constructor(
    private readonly workspace: Pick<UserWorkspace, 'categoryId' | 'role'>,
    /** On behalf of the account. */
    private readonly profiles: Pick<WorkspaceProfileRepository, 'getMyProfile' | 'upsertProfile'>,
    /** Asks anew whether the account belongs to the workspace. */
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
      return
    }
    const isRefused = answer.failure instanceof ForbiddenFailure
    const messageKey = isRefused ? await this.explainRefusal(wanted) : answer.failure.messageKey
    if (wanted()) this.emit({ status: 'failed', messageKey })
  }

  /** Answers whether it worked. */
  readonly save = async (edit: Omit<SportsProfileEdit, 'categoryId' | 'role'>): Promise<boolean> => {
    const { state } = this
    if (state.status !== 'ready' || state.isSaving) return false
    const wanted = this.begin('save')
    this.emit({ ...state, isSaving: true })
    const { categoryId, role } = this.workspace
    const saved = await this.profiles.upsertProfile({ ...edit, categoryId, role })
    if (!wanted()) return false
    const isUnanswered = !saved.ok && saved.failure instanceof UnansweredFailure
    this.emit({ ...state, isSaving: false, isChangeOpen: state.isChangeOpen || isUnanswered })
    if (!saved.ok) this.announce(errorNotice(saved.failure))
    return saved.ok
  }

  private async explainRefusal(wanted: () => boolean): Promise<TextKey> {
    await wait(preparation)
    const isMember = wanted() && (await this.isMember())
    return isMember ? 'label.workspace_access_provisioning' : 'label.workspace_access_denied'
  }
}
