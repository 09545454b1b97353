import { beforeEach, expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { SearchRepository } from '@/domain/explore/search_repository'
import type { SearchUser } from '@/domain/explore/search_user'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'
import { noChoices } from './explore_choices'
import { ExploreCubit } from './explore_cubit'

const sport = (id: string, groupId: string): WorkspaceCategory => ({
  id,
  groupId,
  name: id,
  groupName: groupId,
  latinName: '',
  description: '',
  nameTranslations: {},
  descriptionTranslations: {},
  groupNameTranslations: {},
  isSelectable: true,
  children: [],
})
const person = (userId: string): SearchUser => ({
  userId,
  userName: null,
  nickname: null,
  bio: null,
  age: null,
  gender: null,
  memberships: [],
  ratingAverage: null,
  ratingCount: null,
  experienceStartedAt: null,
  highlight: new Map(),
})
const page = (userIds: string[], nextSearchAfter: string | null = null) =>
  success({ users: userIds.map(person), total: 40, nextSearchAfter, randomSeed: 7 })

const searchUsers = vi.fn<SearchRepository['searchUsers']>()
const asked = () =>
  searchUsers.mock.calls.map(([query]) => [query.categoryId, query.nextSearchAfter, query.randomSeed])

let cubit: ExploreCubit
beforeEach(() => {
  searchUsers.mockReset().mockResolvedValue(page(['a']))
  cubit = new ExploreCubit('me', {
    search: { searchUsers },
    getDirectory: async () => success([sport('gym', 'strength'), sport('yoga', 'calm')]),
    createPlaceChoice: () => {
      throw new Error('Nobody has asked for it.')
    },
  })
})

it('loads further pages in the same random order if the first one contains only the user', async () => {
  searchUsers.mockResolvedValueOnce(page(['me'], 'c1')).mockResolvedValueOnce(page(['a', 'b'], 'c2'))
  await cubit.openCategory('gym')
  expect(cubit.people.state).toMatchObject({ items: [{ userId: 'a' }, { userId: 'b' }], hasMore: true })
  searchUsers.mockResolvedValueOnce(failed(new NetworkFailure()))
  await cubit.people.loadMore()
  expect(cubit.people.state.items).toHaveLength(2)
  await cubit.people.retry()
  expect(asked()).toEqual([
    ['gym', undefined, undefined],
    ['gym', 'c1', 7],
    ['gym', 'c2', 7],
    ['gym', 'c2', 7],
  ])
})

it('keeps the filters when another sport is opened, and does not repeat the same search', async () => {
  await cubit.openCategory('gym')
  await cubit.openCategory('gym')
  await cubit.choose(noChoices)
  expect(asked()).toHaveLength(1)
  await cubit.choose({ ...noChoices, role: 'mentor', scope: { groupId: 'calm', categoryId: 'yoga' } })
  await cubit.openCategory('run')
  expect(asked().map(([categoryId]) => categoryId)).toEqual(['gym', 'yoga'])
  await cubit.clear()
  expect(asked().at(-1)).toEqual(['run', undefined, undefined])
  // The choice of all sports ends when another sport is opened.
  await cubit.choose({ ...noChoices, scope: { groupId: null, categoryId: null } })
  expect(asked().at(-1)).toEqual([null, undefined, undefined])
  await cubit.openCategory('gym')
  expect(asked().at(-1)).toEqual(['gym', undefined, undefined])
})

it('still reaches everybody if a refresh returns a long list in another order', async () => {
  const people = Array.from({ length: 200 }, (_, place) => `${place}`)
  const goOn = new Map([['second', page(people.slice(0, 100))]])
  searchUsers.mockImplementation(async ({ nextSearchAfter }) => goOn.get(nextSearchAfter ?? '') ?? page([]))
  searchUsers.mockResolvedValueOnce(page(people.slice(0, 150), 'first'))
  await cubit.openCategory('gym')
  searchUsers.mockResolvedValueOnce(page(people.slice(100).reverse(), 'second'))
  await cubit.people.load()
  await cubit.people.loadMore()
  expect(cubit.people.state.items).toHaveLength(200)
})
