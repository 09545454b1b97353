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
import { Cubit } from '@/platform/state_holders/cubit'

export interface AppGuideState {
  /** Contains only guides that have been needed so far. */
  readonly progress: Readonly<Partial<Record<AppGuideId, AppGuideProgress>>>
  /** The guide that the user wants to repeat, while its progress is being reset. */
  readonly beginning: AppGuideId | null
  /** The guide that the user wants to repeat, until its page is open. Meanwhile, no other guide is shown. */
  readonly requested: AppGuideId | null
  /** The guide whose progress could not be loaded or saved. `retry` tries again. */
  readonly failure: { guide: AppGuideId; errorKey: TextKey } | null
}

const nothingKnown: AppGuideState = { progress: {}, beginning: null, requested: null, failure: null }

interface GuideProgressUseCases {
  load: Pick<LoadGuideProgressUseCase, 'call'>
  save: Pick<SaveGuideProgressUseCase, 'call'>
}

type Answer = Promise<Result<AppGuideProgress>>

/**
 * How far the account on screen has come in each guide. Runs requests one after another, and ignores those that have
 * become obsolete by their turn, such as a second tap on "Next". Announces a guide that starts again, so that its page
 * can be opened.
 */
export class AppGuideCubit extends Cubit<AppGuideState, AppGuideId> {
  private lastWork: Promise<void> = Promise.resolve()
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
        this.failed = null
        this.emit(nothingKnown)
      }),
    )
  }

  /** Loads the progress of a guide, unless it is known already. */
  readonly open = (guide: AppGuideId): Promise<void> =>
    this.work(guide, (accountId) =>
      this.state.progress[guide] ? null : this.useCases.load.call(accountId, guide),
    )

  /** Goes on to the next step, because the user has seen `fromStep` or the page does not have its control. */
  readonly advance = (guide: AppGuideId, fromStep: number): Promise<void> => {
    const step = fromStep + 1
    const completed = step >= appGuideCatalog[guide].length
    return this.move(guide, fromStep, { step, dismissed: false, completed })
  }

  /** Ends a guide that the user has closed. */
  readonly dismiss = (guide: AppGuideId, atStep: number): Promise<void> =>
    this.move(guide, atStep, { step: atStep, dismissed: true, completed: false })

  /** Starts a guide from its first step, even if it was completed or closed before. */
  readonly replay = async (guide: AppGuideId): Promise<void> => {
    this.patch({ beginning: guide })
    const begin = (accountId: string) => this.save(accountId, guide, guideNotBegun)
    await this.work(guide, begin, () => {
      this.patch({ requested: guide })
      this.announce(guide)
    })
    this.patch({ beginning: null })
  }

  /** Called when the page of the requested guide is open. */
  readonly arrive = (): void => this.patch({ requested: null })

  readonly retry = (): void => void this.failed?.()

  private move(guide: AppGuideId, fromStep: number, next: AppGuideProgress): Promise<void> {
    return this.work(guide, (accountId) => {
      const now = this.state.progress[guide]
      const isThere = now?.step === fromStep && !now.dismissed && !now.completed
      return isThere ? this.save(accountId, guide, next) : null
    })
  }

  private async save(accountId: string, guide: AppGuideId, progress: AppGuideProgress): Answer {
    return mapResult(await this.useCases.save.call(accountId, { guide, progress }), () => progress)
  }

  /** Runs `begin` after all work that was requested earlier. `begin` returns null if there is nothing left to do. */
  private work(
    guide: AppGuideId,
    begin: (accountId: string) => Answer | null,
    onDone?: () => void,
  ): Promise<void> {
    const accountId = this.accounts.currentUserId
    const isWanted = () => !this.isClosed && this.accounts.currentUserId === accountId
    this.lastWork = this.lastWork.then(async () => {
      const answer = accountId !== null && isWanted() ? await begin(accountId) : null
      if (!answer || !isWanted()) return
      this.failed = answer.ok ? null : () => this.work(guide, begin, onDone)
      if (!answer.ok) return this.patch({ failure: { guide, errorKey: answer.failure.messageKey } })
      this.patch({ progress: { ...this.state.progress, [guide]: answer.value }, failure: null })
      onDone?.()
    })
    return this.lastWork
  }
}
