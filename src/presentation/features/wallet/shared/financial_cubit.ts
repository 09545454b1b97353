import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface FinancialState<Known> {
  /** The parts that have been loaded so far. A part that cannot be loaded again keeps its old value. */
  readonly known: Partial<Known>
  readonly isLoading: boolean
  /** Whether the first attempt to load everything has ended, even if it has failed. */
  readonly isLoaded: boolean
  /** Whether an action of the user is running. */
  readonly isBusy: boolean
  /** Why a part is missing or outdated. */
  readonly failure: Failure | null
}

/** The functions that load the parts of a page's data. */
export type FinancialParts<Known> = { readonly [Name in keyof Known]: () => Promise<Result<Known[Name]>> }

/** The data of a page about money. Loads several parts at the same time, but runs only one action at a time. */
export abstract class FinancialCubit<Known extends object> extends Cubit<FinancialState<Known>, Notice> {
  protected abstract readonly parts: FinancialParts<Known>

  constructor() {
    super({ known: {}, isLoading: false, isLoaded: false, isBusy: false, failure: null })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    this.patch({ isLoading: true })
    let failure: Failure | null = null
    const read = async <Name extends keyof Known>(name: Name) => {
      const part = await this.parts[name]()
      if (!wanted()) return
      if (!part.ok) {
        failure ??= part.failure
        return
      }
      const news: Partial<Known> = {}
      news[name] = part.value
      this.know(news)
    }
    // `Object.keys` returns strings, but these are the names of `Known`.
    const names = Object.keys(this.parts) as (keyof Known)[]
    await Promise.all(names.map(read))
    if (wanted()) this.patch({ isLoading: false, isLoaded: true, failure })
  }

  protected know(changes: Partial<Known>): void {
    this.patch({ known: { ...this.state.known, ...changes } })
  }

  /**
   * Runs an action of the user, and then loads everything again. Returns null if the action has failed, which is
   * announced, or was not run, for example because another one is still running. Answers to earlier requests are
   * outdated, and are ignored.
   */
  protected async act<T extends NonNullable<unknown>>(action: () => Promise<Result<T>>): Promise<T | null> {
    if (this.state.isBusy || this.isClosed) return null
    this.begin('load')
    this.patch({ isBusy: true, isLoading: false })
    const answer = await action()
    if (!answer.ok) this.announce(errorNotice(answer.failure))
    await this.load()
    this.patch({ isBusy: false })
    return answer.ok ? answer.value : null
  }
}
