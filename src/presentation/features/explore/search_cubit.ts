import { ValidationFailure } from '@/core/errors/failure'
import type { TextKey } from '@/core/texts/text_table'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'

export type SearchState =
  | { readonly status: 'initial' | 'loading' }
  /** `userId` is null if nobody has this user name. */
  | { readonly status: 'success'; readonly userId: string | null }
  | { readonly status: 'failure'; readonly messageKey: TextKey }

const shortestName = 3
/** In milliseconds, after the last change of the text, so that not every letter causes a request. */
const pause = 700

/** Finds the user who has a certain user name. */
export class SearchCubit extends Cubit<SearchState> {
  constructor(private readonly profiles: Pick<UserProfileRepository, 'getUserIdByUserName'>) {
    super({ status: 'initial' })
  }

  /** Called with each change of the text, and to try again. Earlier searches become obsolete. */
  readonly search = async (text: string): Promise<void> => {
    const wanted = this.begin('search')
    const userName = text.trim()
    if (userName.length < shortestName) return this.emit({ status: 'initial' })
    await wait(pause)
    if (!wanted()) return
    this.emit({ status: 'loading' })
    const found = await this.profiles.getUserIdByUserName(userName)
    if (!wanted()) return
    if (found.ok) return this.emit({ status: 'success', userId: found.value })
    const { failure } = found
    const isRefused = failure instanceof ValidationFailure
    this.emit({ status: 'failure', messageKey: isRefused ? 'errors.user_not_found' : failure.messageKey })
  }
}
