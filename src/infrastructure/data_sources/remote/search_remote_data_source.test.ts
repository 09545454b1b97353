import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/fake_service'
import { SearchRemoteDataSource } from './search_remote_data_source'

const { http, check } = fakeService()
const search = new SearchRemoteDataSource(http)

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
])('public identities of %s', (_, expected) => check(expected))

it.each<[what: string, ClientCase]>([
  [
    'those that were asked for',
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
])('workspace names of %s', (_, expected) => check(expected))
