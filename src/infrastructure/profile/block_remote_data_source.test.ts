import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { BlockRemoteDataSource } from './block_remote_data_source'

const { http, check } = fakeService()
const blocks = new BlockRemoteDataSource(http)

it.each<ClientCase>([
  {
    call: () => blocks.blockUser('a/b c'),
    request: 'POST /chat/api/blocks/a%2Fb%20c',
    answer: { isBlocked: true },
    result: true,
  },
  {
    call: () => blocks.unblockUser('u1'),
    request: 'DELETE /chat/api/blocks/u1',
    answer: { isBlocked: false },
    result: false,
  },
  {
    call: () => blocks.getBlockedUsers(),
    request: 'GET /chat/api/blocks',
    answer: { blockedUserIds: ['u1'], hasMore: true, nextCursor: 'c 1' },
    result: { userIds: ['u1'], nextCursor: 'c 1' },
  },
  {
    call: () => blocks.getBlockedUsers('c 1'),
    request: 'GET /chat/api/blocks?cursor=c+1',
    answer: { nextCursor: 'c2' },
    result: { userIds: [], nextCursor: null },
  },
  {
    call: () => blocks.getBlockedUsers(),
    request: 'GET /chat/api/blocks',
    answer: { hasMore: true, nextCursor: '' },
    error: 'Missing next blocked users cursor',
  },
  {
    call: () => blocks.getBlockedUsers('c1'),
    request: 'GET /chat/api/blocks?cursor=c1',
    answer: { hasMore: true, nextCursor: 'c1' },
    error: 'Blocked users cursor did not advance',
  },
  { call: () => blocks.blockUser('..'), error: 'A path segment must not be' },
])('$request', check)
