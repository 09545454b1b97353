import { AccountContext } from '@/core/context/account_context'
import { UnansweredFailure } from '@/core/errors/failure'
import type { TextKey } from '@/core/texts/text_table'
import {
  changesBetween,
  type UserProfileInfo,
  type UserProfileInfoEdit,
} from '@/domain/profile/user_profile_info'
import type { UserProfileInfoRepository } from '@/domain/profile/user_profile_info_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'
import type { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'

export interface UserProfileInfoState {
  /** Null until the details are loaded; without them nothing can be saved. */
  readonly info: UserProfileInfo | null
  readonly isLoading: boolean
  /** Why the details could not be loaded. */
  readonly loadErrorKey: TextKey | null
  readonly isSaving: boolean
  /** The fields that were changed on another device while the user was editing. `info` has their new values by now. */
  readonly changedElsewhere: readonly (keyof UserProfileInfoEdit)[]
  /** A save got no answer, so the service may have other details than `info`. */
  readonly isChangeOpen: boolean
}

/** Loads and saves the personal details of the account's user. Announces why a save has failed. */
export class UserProfileInfoCubit extends Cubit<UserProfileInfoState, Notice> {
  /** The last edit without an answer. Where the service has its values now, they came from this device. */
  private unheard: UserProfileInfoEdit | null = null

  constructor(
    private readonly accountId: string,
    private readonly details: UserProfileInfoRepository,
    /** The city where the user lives. It is saved together with the other details. */
    readonly place: PlaceChoiceCubit,
  ) {
    super({
      info: null,
      isLoading: true,
      loadErrorKey: null,
      isSaving: false,
      changedElsewhere: [],
      isChangeOpen: false,
    })
    this.own(() => place.close())
    this.own(place.effects.subscribe((notice) => this.announce(notice)))
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('details')
    this.patch({ isLoading: true, loadErrorKey: null })
    const countries = this.place.loadCountries()
    const info = await AccountContext.run(this.accountId, () => this.details.getCurrent())
    if (!wanted()) return
    const found = info.ok
      ? { info: info.value, isChangeOpen: false }
      : { loadErrorKey: info.failure.messageKey }
    this.patch({ isLoading: false, ...found })
    await countries
    // Restores the place even if a save has begun meanwhile, because the save may be refused.
    if (this.state.info) await this.place.restore(this.state.info)
  }

  /** Returns whether the details are saved. */
  readonly save = async (edit: Omit<UserProfileInfoEdit, 'cityId'>): Promise<boolean> => {
    const { info, isSaving } = this.state
    if (!info || isSaving) return false
    const { isTouched, cityId } = this.place.state
    if (this.place.isIncomplete) {
      this.announce({ type: 'error', messageKey: 'profile_privacy.location_incomplete' })
      return false
    }
    const wanted = this.begin('details')
    this.patch({ isSaving: true })
    // Unless the user has changed the place, the saved city stays, even if the lists do not contain it (yet).
    const request = { ...edit, revision: info.revision, cityId: isTouched ? cityId : info.cityId }
    const saved = await AccountContext.run(this.accountId, () => this.details.save(request))
    if (saved.ok) {
      this.unheard = null
      const news = { info: saved.value, isSaving: false, changedElsewhere: [], isChangeOpen: false }
      if (wanted()) this.patch(news)
      return true
    }
    if (saved.failure instanceof UnansweredFailure) this.unheard = request
    // The save may have been refused because `info` is outdated, or accepted although the answer was lost.
    const current = await AccountContext.run(this.accountId, () => this.details.getCurrent())
    if (!wanted()) return false
    this.patch({ isSaving: false, changedElsewhere: [], isChangeOpen: !current.ok && this.unheard !== null })
    if (current.ok && current.value.revision !== info.revision) {
      this.patch({ info: current.value })
      if (changesBetween(current.value, request).length === 0) return true
      const foreign = changesBetween(this.unheard ?? info, current.value)
      // The unanswered edit is in these newer details by now, or will be refused as outdated.
      this.unheard = null
      this.patch({
        changedElsewhere: changesBetween(info, current.value).filter((field) => foreign.includes(field)),
      })
      void this.place.restore(current.value)
    }
    this.announce(errorNotice(saved.failure))
    return false
  }
}
