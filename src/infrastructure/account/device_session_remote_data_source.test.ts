import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { DeviceSessionRemoteDataSource } from './device_session_remote_data_source'

const { http, check } = fakeService()
const sessions = new DeviceSessionRemoteDataSource(http)
const sent = {
  id: 's1',
  loginId: 'l1',
  clientApp: 'web',
  platform: 'android',
  deviceName: 'phone',
  osVersion: '15',
  lastLoginAtUtc: '2025-01-02T03:04:05.1234567Z',
  isCurrent: true,
}
const session = { ...sent, lastLoginAtUtc: new Date('2025-01-02T03:04:05.123Z') }

it.each<ClientCase>([
  {
    call: () => sessions.list(),
    request: 'GET /security/api/v1/Sessions?limit=20',
    answer: { items: [sent], nextCursor: 'c1' },
    result: { items: [session], nextCursor: 'c1' },
  },
  {
    call: () => sessions.list('c1'),
    request: 'GET /security/api/v1/Sessions?limit=20&cursor=c1',
    answer: { items: [sent, { ...sent, lastLoginAtUtc: 'today' }] },
    error: "lastLoginAtUtc doesn't contain a date",
  },
  {
    call: () => sessions.revoke(session),
    request: 'POST /security/api/v1/Sessions/s1/Revoke',
    body: { loginId: 'l1' },
    status: 202,
    result: false,
  },
  {
    call: () => sessions.revoke(session),
    request: 'POST /security/api/v1/Sessions/s1/Revoke',
    body: { loginId: 'l1' },
    status: 404,
    result: true,
  },
  {
    call: () => sessions.logoutCurrent(),
    request: 'POST /security/api/v1/User/Logout',
    status: 204,
    result: true,
  },
])('$request', check)
