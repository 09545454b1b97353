import { expect, it } from 'vitest'
import { chosenPlace, countActive, type ExploreChoices, noChoices, queryOf } from './explore_choices'

const coaches: Partial<ExploreChoices> = { role: 'mentor', minRating: 4, sort: 'mostExperience' }

it.each<[what: string, Partial<ExploreChoices>, openCategoryId: string | null, expected: object]>([
  ['people in the open sport', {}, 'gym', { categoryId: 'gym', groupId: null, sort: 'random' }],
  [
    'people in a chosen sport',
    { scope: { groupId: 'g', categoryId: 'yoga' } },
    'gym',
    { categoryId: 'yoga', groupId: 'g' },
  ],
  [
    'people in a place, by its name',
    { country: { id: '1', name: 'Iran' } },
    null,
    { country: 'Iran', city: undefined },
  ],
  [
    'coaches of one sport, by rating and experience',
    coaches,
    'gym',
    { minRating: 4, sort: [{ field: 'experience', order: 'asc' }] },
  ],
  ['coaches of all sports, any rating', coaches, null, { role: 'mentor', minRating: null, sort: 'random' }],
  ['people of all roles, any rating', { ...coaches, role: null }, 'gym', { minRating: null, sort: 'random' }],
])('searches for %s', (_, choices, openCategoryId, expected) => {
  expect(queryOf({ ...noChoices, ...choices }, openCategoryId)).toMatchObject(expected)
})

it('counts the active filters, and an order other than the usual one', () => {
  const scope = { groupId: 'g', categoryId: 'yoga' }
  expect([countActive(noChoices), countActive({ ...noChoices, scope, minAge: 20, sort: 'newest' })]).toEqual([
    0, 3,
  ])
})

const [iran, turkey] = [
  { id: 'ir', name: 'Iran', code: 'IR' },
  { id: 'tr', name: 'Turkey', code: 'TR' },
]
const fars = { id: 'fars', name: 'Fars' }

it.each([
  ['a new country whose provinces are still loading', 'tr', { country: 'tr', province: undefined }],
  ['the whole earlier place while its lists are loading', 'ir', { country: 'ir', province: 'fars' }],
  ['no place', null, { country: undefined, province: undefined }],
])('reads the place from its fields: %s', (_, countryId, expected) => {
  const lists = { countries: [iran, turkey], provinces: [], cities: [] }
  const state = { loading: 'provinces', hasFailed: false, saved: null, isTouched: true } as const
  const fields = { ...lists, ...state, countryId, provinceId: null, cityId: null }
  const { country, province } = chosenPlace(fields, { country: iran, province: fars, city: null })
  expect({ country: country?.id, province: province?.id }).toEqual(expected)
})
