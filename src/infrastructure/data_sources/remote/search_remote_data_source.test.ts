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
