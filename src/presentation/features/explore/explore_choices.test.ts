import { expect, it } from 'vitest'
import { countActive, type ExploreChoices, noChoices, queryOf } from './explore_choices'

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
