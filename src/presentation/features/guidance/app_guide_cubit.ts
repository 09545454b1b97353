import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type {
  LoadGuideProgressUseCase,
  SaveGuideProgressUseCase,
} from '@/application/guidance/guide_progress_use_cases'
import { mapResult, type Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import {
  type AppGuideId,
  type AppGuideProgress,
  appGuideCatalog,
  guideNotBegun,
} from '@/domain/guidance/app_guide'
import { Cubit } from '@/platform/bloc/cubit'

export interface AppGuideState {
  /** Of the guides that have been needed so far. */
  readonly progress: Readonly<Partial<Record<AppGuideId, AppGuideProgress>>>
  /** The user has asked for this one, so no other shows before it. */
  readonly requested: AppGuideId | null
  /** What could not be read or stored; `retry` tries again. */
  readonly failure: { guide: AppGuideId; errorKey: TextKey } | null
}

const nothingKnown: AppGuideState = { progress: {}, requested: null, failure: null }

interface GuideProgressUseCases {
  load: Pick<LoadGuideProgressUseCase, 'call'>
  save: Pick<SaveGuideProgressUseCase, 'call'>
}

/**
 * How far the account on screen has come in each guide. It does one thing at a time, and what comes in between falls
 * away: the second tap on "next", say. Announces a guide that begins anew and has to be brought on screen.
 */
export class AppGuideCubit extends Cubit<AppGuideState, AppGuideId> {
  private isBusy = false
  private failed: (() => Promise<void>) | null = null

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'currentUserId' | 'currentUserStream'>,
    private readonly useCases: GuideProgressUseCases,
  ) {
    super(nothingKnown)
    let accountId = accounts.currentUserId
    this.own(
      accounts.currentUserStream.subscribe(() => {
        if (accounts.currentUserId === accountId) return
        accountId = accounts.currentUserId
        this.isBusy = false
        this.failed = null
        this.emit(nothingKnown)
      }),
    )
  }

  /** Finds out how far the user has come. */
  readonly open = (guide: AppGuideId): Promise<void> =>
    this.work(guide, (accountId) => this.useCases.load.call(accountId, guide))

  /** `fromStep` has been understood, or cannot be shown. */
  readonly advance = (guide: AppGuideId, fromStep: number): Promise<void> => {
    const step = fromStep + 1
    const completed = step >= appGuideCatalog[guide].length
    return this.move(guide, fromStep, { step, dismissed: false, completed })
  }

  /** The user wants to hear no more of it. */
  readonly dismiss = (guide: AppGuideId, atStep: number): Promise<void> =>
    this.move(guide, atStep, { step: atStep, dismissed: true, completed: false })

  /** Begins a guide anew, whatever has become of it. */
  readonly replay = (guide: AppGuideId): Promise<void> =>
    this.save(guide, guideNotBegun, () => {
      this.patch({ requested: guide })
      this.announce(guide)
    })

  /** The page of the requested guide is there. */
  readonly arrive = (): void => this.patch({ requested: null })

  readonly retry = (): void => void this.failed?.()

  private async move(guide: AppGuideId, fromStep: number, next: AppGuideProgress): Promise<void> {
    const now = this.state.progress[guide]
    if (now && !now.dismissed && !now.completed && now.step === fromStep) await this.save(guide, next)
  }

  private save(guide: AppGuideId, progress: AppGuideProgress, onSaved?: () => void): Promise<void> {
    const save = async (accountId: string) =>
      mapResult(await this.useCases.save.call(accountId, { guide, progress }), () => progress)
    return this.work(guide, save, onSaved)
  }

  private async work(
    guide: AppGuideId,
    ask: (accountId: string) => Promise<Result<AppGuideProgress>>,
    onDone?: () => void,
  ): Promise<void> {
    const accountId = this.accounts.currentUserId
    if (this.isBusy || accountId === null) return
    const wanted = this.begin('work', () => this.accounts.currentUserId === accountId)
    this.isBusy = true
    const answer = await ask(accountId)
    if (!wanted()) return
    this.isBusy = false
    this.failed = answer.ok ? null : () => this.work(guide, ask, onDone)
    if (!answer.ok) return this.patch({ failure: { guide, errorKey: answer.failure.messageKey } })
    this.patch({ progress: { ...this.state.progress, [guide]: answer.value }, failure: null })
    onDone?.()
  }
}
