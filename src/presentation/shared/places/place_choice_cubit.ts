import type { Result } from '@/core/errors/result'
import type { GeographyRepository } from '@/domain/profile/geography_repository'
import type { City, Country, Province } from '@/domain/profile/place'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '../notices/notice'

export interface PlaceChoiceState {
  readonly countries: readonly Country[]
  /** Of the chosen country. */
  readonly provinces: readonly Province[]
  /** Of the chosen province. */
  readonly cities: readonly City[]
  readonly countryId: string | null
  readonly provinceId: string | null
  readonly cityId: string | null
  /** The list that is being loaded; null if there is none. */
  readonly loading: 'countries' | 'provinces' | 'cities' | null
  /** A list could not be loaded; `retry` tries again. */
  readonly hasFailed: boolean
  /** The saved place, as long as the lists do not contain it: its names are shown instead. Otherwise null. */
  readonly saved: NamedPlace | null
  /** The user has chosen or cleared something. */
  readonly isTouched: boolean
}

/** A city as the services return it, with the names of its province and country. */
export type NamedPlace = Pick<
  UserProfileInfo,
  'cityId' | 'cityName' | 'provinceName' | 'countryName' | 'countryCode'
>

const noPlace = { provinces: [], cities: [], countryId: null, provinceId: null, cityId: null, loading: null }

/** The choice of a country, then of a province in it, then of a city, for `GeographyCascadeFields`. */
export class PlaceChoiceCubit extends Cubit<PlaceChoiceState, Notice> {
  constructor(private readonly geography: GeographyRepository) {
    super({ ...noPlace, countries: [], isTouched: false, hasFailed: false, saved: null })
  }

  /** Whether the user has chosen a country but no city. Such a place cannot be saved in a profile. */
  get isIncomplete(): boolean {
    const { isTouched, countryId, cityId } = this.state
    return isTouched && countryId !== null && cityId === null
  }

  readonly loadCountries = async (): Promise<void> => {
    const countries = await this.ask('countries', this.geography.getCountries())
    if (countries) this.patch({ countries, loading: null })
  }

  /** Allows the next `restore` to replace the user's choice with the saved place. */
  readonly drop = (): void => this.patch({ isTouched: false })

  /** Chooses the saved place, as far as the lists contain it. Does nothing if the user has made a choice. */
  readonly restore = async (place: NamedPlace): Promise<void> => {
    if (this.state.isTouched) return
    this.patch({ ...noPlace, saved: place.cityId === null ? null : place })
    if (place.cityId === null) return
    const { countryCode, countryName } = place
    const country = this.state.countries.find(
      ({ code, name }) => isSame(code, countryCode) || isSame(name, countryName),
    )
    if (!country) return
    const provinces = await this.openCountry(country.id)
    const province = provinces?.find(({ name }) => isSame(name, place.provinceName))
    if (!province) return
    const cities = await this.openProvince(province.id)
    const city =
      cities?.find(({ id }) => id === place.cityId) ??
      cities?.find(({ name }) => isSame(name, place.cityName))
    if (city) this.patch({ cityId: city.id, saved: null })
  }

  readonly retry = async (): Promise<void> => {
    const { countries, countryId, provinceId, saved } = this.state
    if (countries.length === 0) await this.loadCountries()
    if (saved) return this.restore(saved)
    if (provinceId !== null) await this.openProvince(provinceId)
    else if (countryId !== null) await this.openCountry(countryId)
  }

  readonly chooseCountry = async (countryId: string): Promise<void> => {
    this.patch({ isTouched: true, saved: null })
    await this.openCountry(countryId)
  }

  readonly chooseProvince = async (provinceId: string): Promise<void> => {
    this.patch({ isTouched: true, saved: null })
    await this.openProvince(provinceId)
  }

  readonly chooseCity = (cityId: string): void => this.patch({ cityId, isTouched: true, saved: null })

  readonly clear = (): void => {
    this.begin('choice')
    this.patch({ ...noPlace, isTouched: true, hasFailed: false, saved: null })
  }

  private async openCountry(countryId: string): Promise<Province[] | null> {
    this.patch({ ...noPlace, countryId })
    const provinces = await this.ask('provinces', this.geography.getProvinces(countryId))
    if (provinces) this.patch({ provinces, loading: null })
    return provinces
  }

  private async openProvince(provinceId: string): Promise<City[] | null> {
    this.patch({ cities: [], provinceId, cityId: null })
    const cities = await this.ask('cities', this.geography.getCities(provinceId))
    if (cities) this.patch({ cities, loading: null })
    return cities
  }

  /** Returns null if the list could not be loaded, or if something else has been chosen or requested meanwhile. */
  private async ask<T>(list: PlaceChoiceState['loading'], question: Promise<Result<T>>): Promise<T | null> {
    const wanted = this.begin(list === 'countries' ? 'countries' : 'choice')
    this.patch({ loading: list, hasFailed: false })
    const answer = await question
    if (!wanted()) return null
    if (answer.ok) return answer.value
    this.patch({ loading: null, hasFailed: true })
    this.announce(errorNotice(answer.failure))
    return null
  }
}

function isSame(name: string, saved: string | null): boolean {
  const wanted = saved?.trim().toLowerCase()
  return wanted !== undefined && wanted !== '' && name.trim().toLowerCase() === wanted
}
