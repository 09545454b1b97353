import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface FinancialState<Known> {
  /** What has arrived so far. A part that could not be read anew stays as it was. */
  readonly known: Partial<Known>
  readonly isLoading: boolean
  /** Everything was asked for once, whatever came of it. */
  readonly isLoaded: boolean
  /** Something is being done for the user. */
  readonly isBusy: boolean
  /** Why a part is missing or old. */
  readonly failure: Failure | null
}

/** How each part of what a page shows is read. */
export type FinancialParts<Known> = { readonly [Name in keyof Known]: () => Promise<Result<Known[Name]>> }

/** A page about money: what it shows comes from several places at once, and it does one thing at a time. */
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
    // The parts have no other names than these.
    const names = Object.keys(this.parts) as (keyof Known)[]
    await Promise.all(names.map(read))
    if (wanted()) this.patch({ isLoading: false, isLoaded: true, failure })
  }

  protected know(changes: Partial<Known>): void {
    this.patch({ known: { ...this.state.known, ...changes } })
  }

  /**
   * Does what the user wants, then reads everything anew. Null when it failed, which is announced, or when something
   * else is still being done. Answers that are under way meanwhile tell of the time before, and are dropped.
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
