import { expect, it } from 'vitest'
import { chosenPlace, countActive, type ExploreChoices, noChoices, queryOf } from './explore_choices'

const coaches: Partial<ExploreChoices> = { role: 'mentor', minRating: 4, sort: 'mostExperience' }

it.each<[what: string, Partial<ExploreChoices>, openCategoryId: string | null, expected: object]>([
  ['the sport that is open', {}, 'gym', { categoryId: 'gym', groupId: null, sort: 'random' }],
  [
    'the sport that was chosen',
    { scope: { groupId: 'g', categoryId: 'yoga' } },
    'gym',
    { categoryId: 'yoga', groupId: 'g' },
  ],
  [
    'a place by its names',
    { country: { id: '1', name: 'Iran' } },
    null,
    { country: 'Iran', city: undefined },
  ],
  [
    'coaches of a sport by what they can',
    coaches,
    'gym',
    { minRating: 4, sort: [{ field: 'experience', order: 'asc' }] },
  ],
  ['coaches of every sport', coaches, null, { role: 'mentor', minRating: null, sort: 'random' }],
  ['a sport without a role', { ...coaches, role: null }, 'gym', { minRating: null, sort: 'random' }],
])('asks for %s', (_, choices, openCategoryId, expected) => {
  expect(queryOf({ ...noChoices, ...choices }, openCategoryId)).toMatchObject(expected)
})

it('counts what narrows the list or changes its order', () => {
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
  ['a country whose provinces are still on their way', 'tr', { country: 'tr', province: undefined }],
  ['the whole place of before, until its lists are there', 'ir', { country: 'ir', province: 'fars' }],
  ['no place', null, { country: undefined, province: undefined }],
])('takes over %s', (_, countryId, expected) => {
  const lists = { countries: [iran, turkey], provinces: [], cities: [] }
  const state = { loading: 'provinces', hasFailed: false, saved: null, isTouched: true } as const
  const fields = { ...lists, ...state, countryId, provinceId: null, cityId: null }
  const { country, province } = chosenPlace(fields, { country: iran, province: fars, city: null })
  expect({ country: country?.id, province: province?.id }).toEqual(expected)
})
