import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { UserProfileRemoteDataSource } from './user_profile_remote_data_source'

const { http, check } = fakeService()
const profiles = new UserProfileRemoteDataSource(http)

const photo = { fileId: 'f1', filePath: 'a/f1.jpg', totalSize: 12, mimeType: 'image/jpeg', blurHash: 'LK' }
const sentPhoto = {
  file_id: 'f1',
  file_path: 'a/f1.jpg',
  total_size: 12,
  mime_type: 'image/jpeg',
  blur_hash: 'LK',
}
const sentProfile = { user_id: 'u1', name: 'Sara', updated_at: 5 }
const profile = {
  userId: 'u1',
  isDeleted: false,
  name: 'Sara',
  updatedAt: 5,
  userName: null,
  bio: null,
  images: null,
}
const batch = { request: 'POST /chat/api/public/profiles/batch', anonymous: true, body: { user_ids: ['u1'] } }
const ids = (count: number) => Array.from({ length: count }, (_, index) => `u${index}`)

it.each<ClientCase>([
  {
    call: () => profiles.get('u1'),
    request: 'GET /chat/api/public/profiles/u1',
    anonymous: true,
    answer: { ...sentProfile, user_name: 'sara', deleted_at: '2025-01-01', images: [sentPhoto] },
    result: { ...profile, isDeleted: true, userName: 'sara', images: [photo] },
  },
  {
    call: () => profiles.get('u1'),
    request: 'GET /chat/api/public/profiles/u1',
    anonymous: true,
    answer: { ...sentProfile, images: null },
    error: 'Profile has an invalid gallery',
  },
  {
    call: () => profiles.get('u1'),
    request: 'GET /chat/api/public/profiles/u1',
    anonymous: true,
    status: 404,
    answer: { code: 'error.user_not_found' },
    result: null,
  },
  {
    call: () => profiles.upsertProfile('Sara'),
    request: 'PUT /chat/api/profile',
    body: { full_name: 'Sara', bio: null },
  },
  {
    call: () => profiles.getUserIdByUserNameRemote('sara/..'),
    request: 'GET /chat/api/public/profiles/username/sara%2F..',
    anonymous: true,
    answer: 'u1',
    result: 'u1',
  },
  {
    call: () => profiles.getUserIdByUserNameRemote('nobody'),
    request: 'GET /chat/api/public/profiles/username/nobody',
    anonymous: true,
    status: 204,
    result: null,
  },
  {
    call: () => profiles.getUserIdByUserNameRemote('nobody'),
    request: 'GET /chat/api/public/profiles/username/nobody',
    anonymous: true,
    status: 404,
    answer: { code: 'error.user_not_found' },
    result: null,
  },
  {
    call: () => profiles.userNameIsAvailable('sara'),
    request: 'GET /chat/api/profile/username/available?user_name=sara',
    answer: { available: 'yes' },
    error: "available doesn't contain true or false",
  },
  {
    call: () => profiles.upsertUserName('sara'),
    request: 'PUT /chat/api/profile/username',
    body: { user_name: 'sara' },
  },
  { call: () => profiles.addPhoto(photo), request: 'POST /chat/api/profile/gallery', body: sentPhoto },
  { call: () => profiles.deletePhoto('f1'), request: 'DELETE /chat/api/profile/gallery/f1' },
])('$request', check)

it.each<[what: string, ClientCase]>([
  [
    'outcomes',
    {
      call: () => profiles.getBatchSnapshot(['u1']),
      ...batch,
      answer: { profiles: [sentProfile], missing_user_ids: ['u2'], failed_user_ids: null },
      result: {
        profiles: new Map([['u1', profile]]),
        missingUserIds: new Set(['u2']),
        failedUserIds: new Set(),
      },
    },
  ],
  [
    'a user in two lists',
    {
      call: () => profiles.getBatchSnapshot(['u1']),
      ...batch,
      answer: { profiles: [sentProfile], missing_user_ids: ['u1'] },
      error: 'Profile batch contains conflicting outcomes',
    },
  ],
  [
    'an empty id',
    {
      call: () => profiles.getBatchSnapshot(['u1']),
      ...batch,
      answer: { profiles: [], failed_user_ids: [''] },
      error: 'Profile batch contains invalid outcome IDs',
    },
  ],
  [
    'no profiles at all',
    {
      call: () => profiles.getBatchSnapshot(['u1']),
      ...batch,
      answer: {},
      error: 'Profile batch lacks valid snapshots',
    },
  ],
  [
    'no users',
    {
      call: () => profiles.getBatchSnapshot([]),
      result: { profiles: new Map(), missingUserIds: new Set(), failedUserIds: new Set() },
    },
  ],
  ['51 users', { call: () => profiles.getBatchSnapshot(ids(51)), error: 'At most 50 user IDs' }],
])('batch with %s', (_, expected) => check(expected))
