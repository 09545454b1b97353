import type { TextKey } from '@/core/texts/text_table'
import type { SearchUserRole, SearchUsersQuery } from '@/domain/explore/search_user'
import type { ProfileGender } from '@/domain/profile/profile_gender'
import type { PlaceChoiceState } from '@/presentation/shared/places/place_choice_cubit'

type Sort = SearchUsersQuery['sort']

/**
 * The orders in which people can be listed. Those with `isScoped` compare people in one role and one sport, so both
 * have to be chosen.
 */
export const exploreSorts = {
  random: { label: 'label.sort_random', sort: 'random', isScoped: false },
  newest: { label: 'label.sort_newest', sort: 'newest', isScoped: false },
  relevance: { label: 'label.sort_relevance', sort: 'relevance', isScoped: false },
  oldest: { label: 'label.sort_oldest', sort: 'oldest', isScoped: false },
  highestRating: {
    label: 'sports.explore.sort_rating',
    sort: [{ field: 'rating', order: 'desc' }],
    isScoped: true,
  },
  // Sorts by the date when people began: the earliest have the most experience.
  mostExperience: {
    label: 'sports.explore.sort_experience',
    sort: [{ field: 'experience', order: 'asc' }],
    isScoped: true,
  },
} as const satisfies Record<string, { label: TextKey; sort: Sort; isScoped: boolean }>

export type ExploreSort = keyof typeof exploreSorts

/** A sport, or a group of sports. If both ids are null, all sports. */
export interface ExploreScope {
  readonly groupId: string | null
  readonly categoryId: string | null
}

interface Named {
  readonly id: string
  readonly name: string
}

/** The filters and the order that the user has chosen. */
export interface ExploreChoices {
  /** Null for the sport of the selected workspace. */
  readonly scope: ExploreScope | null
  readonly role: SearchUserRole | null
  readonly gender: ProfileGender | null
  readonly country: Named | null
  readonly province: Named | null
  readonly city: Named | null
  readonly minAge: number | null
  readonly maxAge: number | null
  readonly minRating: number | null
  readonly minExperienceMonths: number | null
  readonly sort: ExploreSort
}

export const noChoices: ExploreChoices = {
  scope: null,
  role: null,
  gender: null,
  country: null,
  province: null,
  city: null,
  minAge: null,
  maxAge: null,
  minRating: null,
  minExperienceMonths: null,
  sort: 'random',
}

type ExplorePlace = Pick<ExploreChoices, 'country' | 'province' | 'city'>

/**
 * Returns the place that is selected in the fields. If a list of provinces or cities has not been loaded, the earlier
 * choice stays, unless the user has changed the country or province above it.
 */
export function chosenPlace(place: PlaceChoiceState, before: ExplorePlace): ExplorePlace {
  const read = (options: readonly Named[], id: string | null, known: Named | null, isKept: boolean) => {
    if (id === null) return isKept && options.length === 0 ? known : null
    const option = options.find((each) => each.id === id)
    if (option) return { id, name: option.name }
    return known?.id === id ? known : null
  }
  const isSame = (one: Named | null, other: Named | null) => one !== null && one.id === other?.id
  const country = read(place.countries, place.countryId, before.country, false)
  const isInCountry = isSame(country, before.country)
  const province = read(place.provinces, place.provinceId, before.province, isInCountry)
  const city = read(place.cities, place.cityId, before.city, isSame(province, before.province))
  return { country, province, city }
}

export const scopeOf = (choices: ExploreChoices, openCategoryId: string | null): ExploreScope =>
  choices.scope ?? { groupId: null, categoryId: openCategoryId }

/** Removes the filters and orders that need a role and a sport, unless both are chosen. */
export function applicable(choices: ExploreChoices, openCategoryId: string | null): ExploreChoices {
  if (choices.role && scopeOf(choices, openCategoryId).categoryId) return choices
  const sort = exploreSorts[choices.sort].isScoped ? 'random' : choices.sort
  return { ...choices, minRating: null, minExperienceMonths: null, sort }
}

export function queryOf(choices: ExploreChoices, openCategoryId: string | null): SearchUsersQuery {
  const { country, province, city, sort, scope: _, ...rest } = applicable(choices, openCategoryId)
  return {
    ...rest,
    ...scopeOf(choices, openCategoryId),
    country: country?.name,
    province: province?.name,
    city: city?.name,
    sort: exploreSorts[sort].sort,
    limit: 30,
  }
}

export function countActive({ scope, sort, ...values }: ExploreChoices): number {
  const chosen = Object.values(values).filter((value) => value !== null).length
  return chosen + (scope?.groupId ? 1 : 0) + (sort === 'random' ? 0 : 1)
}
