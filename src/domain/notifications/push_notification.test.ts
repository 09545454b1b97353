import { describe, expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import { sampleWorkspace } from '@/domain/test/sample_workspaces'
import { resolveNotificationDestination } from './notification_destination'
import { PushNotification } from './push_notification'

const now = 1_800_000_000_000
const me = '00000000-0000-4000-8000-00000000000a'
const mina = '00000000-0000-4000-8000-00000000000B'
const target = '0000000A-0000-4000-8000-000000000001'

const chat = {
  schemaVersion: '2',
  notificationId: 'n1',
  eventId: 'e1',
  eventType: 'ChatMessageReceived',
  category: 'Chat',
  navigationType: 'ChatConversation',
  recipientUserId: me,
  senderId: mina,
  targetId: `${me}_${mina}`,
  expiresAt: String(now + 1),
}
const event = {
  ...chat,
  category: 'BusinessEvent',
  eventType: 'ProgramAssigned',
  navigationType: 'TrainingProgram',
  targetId: target,
}

describe('a payload', () => {
  it.each<[what: string, payload: Record<string, unknown>]>([
    ['a chat message', chat],
    ['an event with a target in capitals', event],
    ['an event without a sender', { ...event, senderId: null }],
    ['a broadcast without a recipient', { ...event, category: 'Broadcast', recipientUserId: undefined }],
    ['an update with any target', { ...event, navigationType: 'AppUpdate', targetId: 'v2' }],
    ['a text of the greatest length', { ...event, body: 'a'.repeat(2000) }],
    ['an event type that is unknown here', { ...event, eventType: 'WorkspaceRenewed' }],
  ])('is accepted: %s', (_, payload) => {
    expect(PushNotification.parse(JSON.parse(JSON.stringify(payload)), now)).not.toBeNull()
  })

  it.each<[what: string, payload: unknown]>([
    ['a text instead of an object', 'text'],
    ['a value that is no text', { ...event, body: 1 }],
    ['another schema', { ...event, schemaVersion: '3' }],
    ['an unknown destination', { ...event, navigationType: 'Elsewhere' }],
    ['an unknown category', { ...event, category: 'chat' }],
    ['a missing event id', { ...event, eventId: '' }],
    ['a text that is too long', { ...event, body: 'a'.repeat(2001) }],
    ['a missing recipient', { ...event, recipientUserId: '' }],
    ['a notification that expires right now', { ...event, expiresAt: String(now) }],
    ['an expiry that is no number', { ...event, expiresAt: 'tomorrow' }],
    ['a target that is no identifier', { ...event, targetId: chat.targetId }],
    ['a chat message without a sender', { ...chat, senderId: null }],
    ['a chat message that leads elsewhere', { ...chat, navigationType: 'SystemMessages', targetId: '' }],
  ])('is refused: %s', (_, payload) => {
    expect(PushNotification.parse(payload, now)).toBeNull()
  })

  it('can be created from a system message', () => {
    const notification = PushNotification.fromSystemMessage(
      {
        eventId: 7,
        eventType: 'CollaborationRequested',
        contentMode: 'key',
        notification: { title: 'a.b', body: 'c.d', contentMode: 'legacy', arguments: { name: 'Mina' } },
        navigation: { type: 'CollaborationRequests', targetId: target },
        sender: { id: mina },
        metadata: { categoryId: 'c1', workspaceRole: 'mentor', workspaceId: null },
      },
      me,
      now,
    )
    expect(notification?.data).toEqual({
      schemaVersion: '1',
      notificationId: '7',
      eventId: '7',
      eventType: 'CollaborationRequested',
      category: 'SystemMessage',
      recipientUserId: me,
      title: 'a.b',
      body: 'c.d',
      contentMode: 'key',
      arguments: '{"name":"Mina"}',
      navigationType: 'CollaborationRequests',
      targetId: target,
      senderId: mina,
      expiresAt: String(now + 86_400_000),
      categoryId: 'c1',
      workspaceRole: 'mentor',
    })
    expect(
      PushNotification.fromSystemMessage({ eventId: 'e', navigation: 'none' }, me, now)?.navigation,
    ).toBe('systemMessages')
    expect(PushNotification.fromSystemMessage({}, me, now)).toBeNull()
  })

  it('has no user as its sender if it comes from the system', () => {
    expect([' System ', '', null, ` ${mina} `].map(PushNotification.normalizeSenderId)).toEqual([
      null,
      null,
      null,
      mina,
    ])
  })
})

const german = { de: { title: 'Neu', body: 'Da' } }
const translated = { ...german, EN_us: { title: 'Hello {name}', body: 'For {amount}' } }

it.each<[what: string, payload: Record<string, string>, title: string, body: string]>([
  [
    'a general text for a chat message',
    { ...chat, title: 'a', body: 'b' },
    'New message',
    'You have a new message.',
  ],
  [
    'the text table for an event of schema 1',
    { ...event, schemaVersion: '1', title: 'a', body: 'b', translations: JSON.stringify(german) },
    'New training program',
    'A training program has been assigned to you.',
  ],
  [
    'a translation rather than the text table',
    {
      ...event,
      schemaVersion: '1',
      translations: JSON.stringify(translated),
      arguments: '{"name":"$&","amount":"5","other":1}',
    },
    'Hello $&',
    'For 5',
  ],
  [
    'plain text with its arguments',
    { ...event, title: 'To {name}', body: 'b', arguments: '{"name":"M"}' },
    'To M',
    'b',
  ],
  [
    'a default instead of a key without a text',
    { ...event, title: 'a.b', body: 'notifications.chat_body' },
    'System message',
    'You have a new message.',
  ],
  [
    'texts that only look like keys',
    { ...event, title: 'a.b', body: 'c.d', contentMode: 'legacy' },
    'a.b',
    'c.d',
  ],
  [
    'an administrative message of schema 1',
    { ...event, schemaVersion: '1', eventType: 'AdministrativeMessage', title: 'a', body: 'b {name}' },
    'System message',
    'b {name}',
  ],
  [
    'defaults instead of damaged parts',
    { ...event, translations: '{', arguments: '[]' },
    'System message',
    'You have a new system message.',
  ],
])('shows %s', (_, payload, title, body) => {
  const content = PushNotification.parse(payload, now)?.content
  expect(content?.resolve(new Translate('en'))).toMatchObject({ title, body })
})

it('tells in which language its texts are', () => {
  const inPersian = { ...event, translations: JSON.stringify({ fa: { title: 'سلام', body: 'Squat' } }) }
  const languages = [inPersian, chat, { ...event, title: 'a', body: 'b' }].map(
    (payload) => PushNotification.parse(payload, now)?.content.resolve(new Translate('en')).language,
  )
  expect(languages).toEqual(['fa', 'en', undefined])
})

describe('a tap opens the right page', () => {
  const asMember = sampleWorkspace({ categoryId: 'c1', role: 'member' })
  const asMentor = sampleWorkspace({ categoryId: 'c1', role: 'mentor' })
  const ended = sampleWorkspace({ categoryId: 'c2', role: 'mentor', isActive: false, isExpired: true })
  const member = { ...event, categoryId: 'C1', workspaceRole: 'member' }
  const mentor = { ...event, categoryId: 'C1', workspaceRole: 'mentor' }
  const requests = { ...mentor, navigationType: 'CollaborationRequests', requestDirection: 'outgoing' }
  const approved = { ...member, eventType: 'CollaborationApproved', counterpartUserId: mina }

  it.each<[what: string, payload: Record<string, string>, destination: unknown]>([
    ['a broadcast', { ...chat, category: 'Broadcast' }, null],
    ['a notification for somebody else', { ...chat, recipientUserId: mina }, null],
    ['a chat', { ...chat, targetId: `${mina}_${me}`.toUpperCase() }, { kind: 'chat', userId: mina }],
    ['a chat between three users', { ...chat, targetId: `${mina}_${me}_${target}` }, null],
    ['a chat between others', { ...chat, targetId: `${mina}_${target}` }, null],
    ['a chat with oneself', { ...chat, senderId: me.toUpperCase() }, null],
    ['system messages', { ...event, navigationType: 'SystemMessages', targetId: '' }, { kind: 'inbox' }],
    ['an update', { ...event, navigationType: 'AppUpdate' }, { kind: 'update' }],
    ['a program', member, { kind: 'program', workspace: asMember }],
    ["a coach's program", mentor, null],
    ['a program without a target', { ...member, targetId: '' }, null],
    ['a workspace that the account does not have', { ...member, categoryId: 'c3' }, null],
    ['athletes', { ...mentor, navigationType: 'Athletes' }, { kind: 'athletes', workspace: asMentor }],
    ["an athlete's athletes", { ...member, navigationType: 'Athletes' }, null],
    ['athletes in an ended workspace', { ...mentor, categoryId: 'c2', navigationType: 'Athletes' }, null],
    [
      'the home page of an ended workspace',
      { ...mentor, categoryId: 'c2', navigationType: 'SportsHome' },
      { kind: 'home', workspace: ended },
    ],
    ['requests', requests, { kind: 'requests', workspace: asMentor, requestDirection: 'outgoing' }],
    ['requests in an unknown direction', { ...requests, requestDirection: 'Incoming' }, null],
    ['an approval', approved, { kind: 'profile', workspace: asMember, userId: mina }],
    [
      'an approval without a valid coach',
      { ...approved, counterpartUserId: 'x', navigationType: 'SportsHome' },
      null,
    ],
    [
      "a coach's approval",
      { ...approved, workspaceRole: 'mentor', navigationType: 'Athletes' },
      { kind: 'athletes', workspace: asMentor },
    ],
  ])('for %s', (_, payload, destination) => {
    const notification = PushNotification.parse(payload, now)
    expect(
      notification && resolveNotificationDestination(notification, me, [asMember, asMentor, ended]),
    ).toEqual(destination ?? { kind: 'appOnly' })
  })
})
