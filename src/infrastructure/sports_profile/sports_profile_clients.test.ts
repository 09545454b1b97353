import { expect, it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { RelationshipRemoteDataSource } from './relationship_remote_data_source'
import { requestSeenBy } from './relationship_request_dto'
import { SportsProfileActionsRemoteDataSource } from './sports_profile_actions_remote_data_source'
import { readSportsProfile } from './sports_profile_dto'
import { SportsProfileRemoteDataSource } from './sports_profile_remote_data_source'

const { http, changes, check } = fakeService()
const profiles = new SportsProfileRemoteDataSource(http)
const relationships = new RelationshipRemoteDataSource(http, changes)
const actions = new SportsProfileActionsRemoteDataSource(http)
const key = { userId: 'u1', categoryId: 'c1', role: 'mentor' } as const

it.each<ClientCase>([
  {
    call: () => profiles.getProfile('u/1', 'c1'),
    request: 'GET /sports-aggregate/api/v1/sports-workspaces/u%2F1/c1',
    status: 404,
    answer: {},
    result: null,
  },
  {
    call: () => profiles.getMyProfile('c1'),
    request: 'GET /fitness/api/v1/sports/profiles/me/c1',
    answer: { data: { userId: 'me' } },
    result: { userId: 'me' },
  },
  {
    call: () => profiles.getMyProfile('c1'),
    request: 'GET /fitness/api/v1/sports/profiles/me/c1',
    status: 500,
    answer: {},
    error: 'server_error — HTTP 500 GET /fitness/api/v1/sports/profiles/me/c1',
  },
  {
    call: () =>
      profiles.upsertProfile({
        categoryId: 'c1',
        role: 'member',
        experienceStartedAt: new Date(2020, 2, 1),
        headline: null,
        honors: [
          { title: ' First ', description: ' ', year: 2020 },
          { title: ' ', description: 'x', year: null },
        ],
      }),
    request: 'PUT /fitness/api/v1/sports/profiles',
    body: {
      categoryId: 'c1',
      role: 'member',
      experienceStartedAtUtc: '2020-03-01T00:00:00.000',
      headline: null,
      honors: [{ title: 'First', description: '', year: 2020 }],
    },
  },
  {
    call: () => relationships.sendRequest({ targetUserId: 'u1', categoryId: 'c1', targetRole: 'mentor' }),
    request: 'POST /fitness/api/v1/sports/relationship-requests',
    body: { targetUserId: 'u1', categoryId: 'c1', targetRole: 'mentor', message: null },
    answer: { data: { id: 'r1', requestedAtUtc: 'soon' } },
    result: {
      status: 'outgoingPending',
      requestId: 'r1',
      requestedAt: null,
      relationshipId: null,
      sendAllowed: null,
    },
  },
  {
    call: () => relationships.getAcceptanceStatus('r1'),
    request: 'GET /fitness/api/v1/sports/relationship-requests/r1/acceptance-status',
    answer: { RequestId: 'r1', categoryId: 'c1', studentId: 's1', status: 'PENDING', canAccept: 'true' },
    result: {
      requestId: 'r1',
      categoryId: 'c1',
      studentId: 's1',
      currentMentorId: null,
      status: 'pending',
      canAccept: true,
      hasActivePair: false,
    },
  },
  {
    call: () => actions.savePrivacy(key, new Set(['ratingRestricted'])),
    request: 'PUT /fitness/api/v1/sports/profiles/me/c1/mentor/privacy',
    body: {
      headlineRestricted: false,
      experienceRestricted: false,
      honorsRestricted: false,
      membershipDateRestricted: false,
      ratingRestricted: true,
      relationshipStatisticsRestricted: false,
      relationshipDetailsRestricted: false,
    },
  },
  {
    call: () => actions.getPrivacy(key),
    request: 'GET /fitness/api/v1/sports/profiles/me/c1/mentor/privacy',
    answer: { headlineRestricted: 'true', ratingRestricted: true },
    result: new Set(['ratingRestricted']),
  },
  {
    call: () => actions.rate(key, 4),
    request: 'PUT /fitness/api/v1/sports/profiles/u1/c1/mentor/my-rating',
    body: { score: 4 },
    answer: { score: 4 },
    result: { eligible: false, score: 4 },
  },
  {
    call: () => actions.getHistory(key, 'former', 'c 1'),
    request:
      'GET /sports-aggregate/api/v1/sports-workspaces/u1/c1/mentor/relationships?kind=former&pageSize=20&cursor=c+1',
    answer: {
      items: [{ userId: 'u2', categoryId: 'c1', role: 'member', active: 'true', durationSeconds: 60 }],
      identitiesUnavailable: true,
    },
    result: {
      items: [
        {
          userId: 'u2',
          categoryId: 'c1',
          role: 'member',
          active: false,
          durationSeconds: 60,
          fullName: null,
          isNameUnavailable: true,
        },
      ],
      next: null,
    },
  },
])('$request', check)

const read = readSportsProfile({ userId: 'u1', categoryId: 'c1' })

it('reads a profile, wherever the services put its parts', () => {
  const profile = read({
    PublicUser: { Bio: ' Hello ' },
    relationships: { coaching: { status: 'OutgoingPending', requestId: 'r1' }, student: { status: 'ended' } },
    sports: {
      Mentor: {
        experienceStartedAtUtc: '2012-04-01T00:00:00Z',
        honors: [{ title: ' ', description: 'x' }, 'y', { title: 'First', year: '2016' }],
        information: { ratingAverage: 4.5, ratingCount: 3.9 },
      },
    },
  })
  expect(profile).toMatchObject({
    bio: 'Hello',
    member: null,
    mentor: {
      experienceStartedAt: new Date(2012, 3, 1),
      honors: [{ title: 'First', description: '', year: 2016 }],
      information: { ratingStatus: 'withheld', ratingAverage: 4.5, ratingCount: 3, canViewDetails: false },
    },
    relationships: {
      coaching: { status: 'outgoingPending', requestId: 'r1' },
      student: { status: 'unavailable' },
    },
  })
  expect(read({}).relationships.coaching.status).toBe('none')
  expect(() => read({ member: { information: { ratingAverage: '4' } } })).toThrow('ratingAverage')
})

it('returns no details of a deleted user, and refuses an answer about somebody else', () => {
  const gone = { publicUser: { isDeleted: true, bio: 'x' }, sports: { mentor: {} } }
  expect(read({ ...gone, userId: 'u1' })).toMatchObject({ isDeleted: true, bio: null, mentor: null })
  expect(() => read({ ...gone, userId: 'u2' })).toThrow('Unexpected deleted profile identity.')
})

it('returns only requests that match the query', () => {
  const record = {
    id: 'r1',
    studentId: 'me',
    mentorId: 'coach',
    requesterId: 'coach',
    receiverId: 'me',
    categoryId: 'c1',
    status: 'pending',
    requesterName: 'Coach',
    receiverName: 'Me',
    requestedAt: null,
    message: '',
  }
  const query = { categoryId: 'c1', role: 'member', direction: 'incoming' } as const
  expect(requestSeenBy('me', query, record)).toMatchObject({
    counterpartUserId: 'coach',
    counterpartName: 'Coach',
    type: 'coaching',
  })
  const others = [
    requestSeenBy('me', { ...query, role: 'mentor' }, record),
    requestSeenBy('me', { ...query, direction: 'outgoing' }, record),
    requestSeenBy('me', { ...query, categoryId: 'c2' }, record),
    requestSeenBy('me', query, { ...record, status: 'accepted' }),
  ]
  expect(others).toEqual([null, null, null, null])
})
