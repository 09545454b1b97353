import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { SearchRemoteDataSource } from './search_remote_data_source'

const { http, check } = fakeService()
const search = new SearchRemoteDataSource(http)
const nobody = {
  userId: '',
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
}

it.each<[what: string, ClientCase]>([
  [
    'two users',
    {
      call: () => search.getPublicIdentities(['u1', 'u2']),
      request: 'GET /search/api/search/public-identities?userIds=u1%2Cu2',
      answer: [
        { userId: 'u1', fullName: 'Sara Ahmadi' },
        { userId: 'u2', isDeleted: true },
      ],
      result: [
        { userId: 'u1', isDeleted: false, fullName: 'Sara Ahmadi' },
        { userId: 'u2', isDeleted: true, fullName: null },
      ],
    },
  ],
  ['nobody', { call: () => search.getPublicIdentities([]), error: 'Supply 1 to 50 user IDs' }],
  [
    '51 users',
    { call: () => search.getPublicIdentities(Array(51).fill('u')), error: 'Supply 1 to 50 user IDs' },
  ],
])('fetches public identities, for 1 to 50 users only: %s', (_, expected) => check(expected))

it.each<[what: string, ClientCase]>([
  [
    'requested users only',
    {
      call: () => search.getWorkspaceNames('c1', ['u1', 'u2', 'u3']),
      request: 'GET /search/api/search/workspace-identities?categoryId=c1&userIds=u1%2Cu2%2Cu3',
      answer: [{ userId: 'u1', fullName: 'Coach Sara' }, { userId: 'u2' }, { userId: 'u9', fullName: 'Zoe' }],
      result: new Map([
        ['u1', 'Coach Sara'],
        ['u2', null],
      ]),
    },
  ],
  [
    'no category',
    { call: () => search.getWorkspaceNames('', ['u1']), error: 'Invalid workspace identity scope' },
  ],
])('fetches names of users, for a category only: %s', (_, expected) => check(expected))

it.each<[what: string, ClientCase]>([
  [
    'without filters',
    {
      call: () => search.searchUsers({ query: ' ', city: ' ', sort: 'newest', limit: 30 }),
      request: 'GET /search/api/search/users?sort=newest&limit=30',
      answer: { items: 'none', total: 'many' },
      result: { users: [], total: null, nextSearchAfter: null, randomSeed: null },
    },
  ],
  [
    'with filters and a custom order',
    {
      call: () =>
        search.searchUsers({
          query: ' a ',
          gender: 'female',
          minRating: 4,
          sort: [
            { field: 'rating', order: 'desc' },
            { field: 'experience', order: 'asc' },
          ],
          limit: 5,
        }),
      request:
        'GET /search/api/search/users?q=a&gender=female&minRating=4.0&sortBy=rating%3Adesc%2Cexperience%3Aasc&limit=5',
      answer: {
        items: [
          {
            userId: 7,
            userName: ' ',
            nickname: ' Sara ',
            gender: 'FEMALE',
            memberships: [{ categoryId: 1, role: 'owner' }, 'x', { role: 'Mentor' }],
            sportsMetrics: { ratingCount: 5.9, ratingAverage: '4.5', experienceStartedAtUtc: 'long ago' },
            highlight: { userName: ['<em>sa</em>ra'], bio: 'sara' },
          },
          null,
          { sportsMetrics: { ratingCount: 4, ratingAverage: 4.8 } },
        ],
        total: '12',
        nextSearchAfter: 'c2',
        randomSeed: 3,
      },
      result: {
        users: [
          {
            ...nobody,
            userId: '7',
            nickname: 'Sara',
            gender: 'female',
            memberships: [
              { categoryId: '1', categoryName: '', latinName: null, role: null },
              { categoryId: '', categoryName: '', latinName: null, role: 'mentor' },
            ],
            ratingCount: 5,
            ratingAverage: 4.5,
            highlight: new Map([['userName', ['<em>sa</em>ra']]]),
          },
          nobody,
        ],
        total: 12,
        nextSearchAfter: 'c2',
        randomSeed: 3,
      },
    },
  ],
])('searches users %s', (_, expected) => check(expected))
