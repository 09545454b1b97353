import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { UserStateRemoteDataSource } from './user_state_remote_data_source'

const { http, check } = fakeService()
const states = new UserStateRemoteDataSource(http)
const sent = { request: 'POST /chat/api/users/state', body: { userIds: ['u1'] } }
const known = { blockVerified: true, presenceKnown: true }

it.each<ClientCase>([
  {
    call: () => states.getStates(['u1']),
    ...sent,
    answer: {
      states: [
        {
          userId: 'u1',
          isOnline: true,
          lastSeen: 5,
          hasBlockedMe: false,
          iBlockedPeer: true,
          keyVersion: '3',
        },
        { userId: 'u2', hasBlockedMe: true, isDeleted: true, keyVersion: 'new' },
      ],
    },
    result: [
      {
        userId: 'u1',
        isOnline: true,
        lastSeen: 5,
        hasBlockedMe: false,
        iBlockedPeer: true,
        isDeleted: false,
        keyVersion: 3,
        ...known,
      },
      {
        userId: 'u2',
        isOnline: false,
        lastSeen: null,
        hasBlockedMe: true,
        iBlockedPeer: null,
        isDeleted: true,
        keyVersion: null,
        ...known,
      },
    ],
  },
  { call: () => states.getStates(['u1']), ...sent, answer: {}, result: [] },
  {
    call: () => states.getStates(['u1']),
    ...sent,
    // Only the invalid state is left out.
    answer: {
      states: [
        { userId: 'u1', hasBlockedMe: 'false' },
        { userId: 'u2', hasBlockedMe: true },
      ],
    },
    result: [
      {
        userId: 'u2',
        isOnline: false,
        lastSeen: null,
        hasBlockedMe: true,
        iBlockedPeer: null,
        isDeleted: false,
        keyVersion: null,
        ...known,
      },
    ],
  },
])('$request $answer', check)
