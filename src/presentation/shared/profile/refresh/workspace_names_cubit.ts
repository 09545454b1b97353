import { BehaviorSubject } from 'rxjs'
import type { GetWorkspaceNamesUseCase } from '@/application/profile/get_workspace_names_use_case'
import { mayPass } from '@/core/errors/failure'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'
import { equalValues } from '@/platform/state_holders/equal_values'
import { afterPause } from '@/platform/streams/after_pause'
import { firstPause, longestPause, scrollingPause } from './profile_refresh_cubit'

const namesKept = 100

interface WorkspaceNamesState {
  /** By the user's id, the newest last; null for a user without a name in this category. */
  readonly names: ReadonlyMap<string, string | null>
  readonly hasFailure: boolean
}

export const withoutNames: WorkspaceNamesState = { names: new Map(), hasFailure: false }

/** The names under which the users on screen appear in one category of a workspace. */
export class WorkspaceNamesCubit extends Cubit<WorkspaceNamesState> {
  private readonly visible = new BehaviorSubject<ReadonlySet<string>>(new Set())

  constructor(
    private readonly getNames: Pick<GetWorkspaceNamesUseCase, 'call'>,
    private readonly scope: { accountId: string; categoryId: string },
  ) {
    super(withoutNames)
    this.own(this.visible.pipe(afterPause(scrollingPause)).subscribe((userIds) => this.load(userIds)))
  }

  /**
   * Sets the users on screen. Null, for example while the screen is covered, drops all names. They are loaded again
   * later.
   */
  show(userIds: ReadonlySet<string> | null): void {
    if (!userIds) this.emit(withoutNames)
    const visible = userIds ?? new Set()
    if (equalValues(visible, this.visible.value)) return
    // The answer for the users who were on screen before is no longer wanted.
    this.begin('load')
    this.visible.next(visible)
  }

  /** Tries until it succeeds, cannot succeed, or other users are on screen. Names that are known stay meanwhile. */
  private async load(visible: ReadonlySet<string>, pause = firstPause): Promise<void> {
    const missing = [...visible].filter((userId) => !this.state.names.has(userId))
    if (missing.length === 0) return
    const wanted = this.begin('load')
    const { accountId, categoryId } = this.scope
    const found = await this.getNames.call(accountId, { categoryId, userIds: missing, isActive: wanted })
    if (!wanted()) return
    if (!found.ok) {
      this.patch({ hasFailure: true })
      if (!mayPass(found.failure)) return
      await wait(pause)
      if (wanted()) await this.load(visible, Math.min(2 * pause, longestPause))
      return
    }
    const names = new Map(this.state.names)
    for (const userId of missing) names.set(userId, found.value.get(userId) ?? null)
    const others = [...names.keys()].filter((userId) => !visible.has(userId))
    const surplus = Math.min(others.length, Math.max(0, names.size - namesKept))
    for (const userId of others.slice(0, surplus)) names.delete(userId)
    this.emit({ names, hasFailure: false })
  }
}
