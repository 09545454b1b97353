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

describe('what counts as a notification', () => {
  it.each<[what: string, payload: Record<string, unknown>]>([
    ['a chat', chat],
    ['an event with a target in capitals', event],
    ['no sender outside of chats', { ...event, senderId: null }],
    ['a broadcast to nobody by name', { ...event, category: 'Broadcast', recipientUserId: undefined }],
    ['any target of an update', { ...event, navigationType: 'AppUpdate', targetId: 'v2' }],
    ['a long text', { ...event, body: 'a'.repeat(2000) }],
    ['an event of a service', { ...event, eventType: 'WorkspaceRenewed' }],
  ])('%s', (_, payload) => {
    expect(PushNotification.parse(JSON.parse(JSON.stringify(payload)), now)).not.toBeNull()
  })

  it.each<[what: string, payload: unknown]>([
    ['no map', 'text'],
    ['a value that is no text', { ...event, body: 1 }],
    ['another schema', { ...event, schemaVersion: '3' }],
    ['an unknown destination', { ...event, navigationType: 'Elsewhere' }],
    ['an unknown category', { ...event, category: 'chat' }],
    ['no event', { ...event, eventId: '' }],
    ['too long a text', { ...event, body: 'a'.repeat(2001) }],
    ['nobody to read it', { ...event, recipientUserId: '' }],
    ['out of date since this moment', { ...event, expiresAt: String(now) }],
    ['an expiry that is no number', { ...event, expiresAt: 'tomorrow' }],
    ['a target that is no identifier', { ...event, targetId: chat.targetId }],
    ['a chat without a sender', { ...chat, senderId: null }],
    ['a chat that leads elsewhere', { ...chat, navigationType: 'SystemMessages', targetId: '' }],
  ])('not %s', (_, payload) => {
    expect(PushNotification.parse(payload, now)).toBeNull()
  })

  it('a system message', () => {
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

  it('the system is no user', () => {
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
  ['a chat keeps its words', { ...chat, title: 'a', body: 'b' }, 'New message', 'You have a new message.'],
  [
    'an old event',
    { ...event, schemaVersion: '1', title: 'a', body: 'b', translations: JSON.stringify(german) },
    'New training program',
    'A training program has been assigned to you.',
  ],
  [
    'its translation comes first',
    {
      ...event,
      schemaVersion: '1',
      translations: JSON.stringify(translated),
      arguments: '{"name":"$&","amount":"5","other":1}',
    },
    'Hello $&',
    'For 5',
  ],
  ['plain text', { ...event, title: 'To {name}', body: 'b', arguments: '{"name":"M"}' }, 'To M', 'b'],
  [
    'a key without a text',
    { ...event, title: 'a.b', body: 'notifications.chat_body' },
    'System message',
    'You have a new message.',
  ],
  ['keys that are text', { ...event, title: 'a.b', body: 'c.d', contentMode: 'legacy' }, 'a.b', 'c.d'],
  [
    'an old word of the operators',
    { ...event, schemaVersion: '1', eventType: 'AdministrativeMessage', title: 'a', body: 'b {name}' },
    'System message',
    'b {name}',
  ],
  [
    'broken parts',
    { ...event, translations: '{', arguments: '[]' },
    'System message',
    'You have a new system message.',
  ],
])('wording: %s', (_, payload, title, body) => {
  const content = PushNotification.parse(payload, now)?.content
  expect(content?.resolve(new Translate('en'))).toMatchObject({ title, body })
})

it('says in which language its words are', () => {
  const inPersian = { ...event, translations: JSON.stringify({ fa: { title: 'سلام', body: 'Squat' } }) }
  const languages = [inPersian, chat, { ...event, title: 'a', body: 'b' }].map(
    (payload) => PushNotification.parse(payload, now)?.content.resolve(new Translate('en')).language,
  )
  expect(languages).toEqual(['fa', 'en', undefined])
})

describe('where it leads', () => {
  const asMember = sampleWorkspace({ categoryId: 'c1', role: 'member' })
  const asMentor = sampleWorkspace({ categoryId: 'c1', role: 'mentor' })
  const ended = sampleWorkspace({ categoryId: 'c2', role: 'mentor', isActive: false, isExpired: true })
  const member = { ...event, categoryId: 'C1', workspaceRole: 'member' }
  const mentor = { ...event, categoryId: 'C1', workspaceRole: 'mentor' }
  const requests = { ...mentor, navigationType: 'CollaborationRequests', requestDirection: 'outgoing' }
  const approved = { ...member, eventType: 'CollaborationApproved', counterpartUserId: mina }

  it.each<[what: string, payload: Record<string, string>, destination: unknown]>([
    ['a broadcast', { ...chat, category: 'Broadcast' }, null],
    ['for somebody else', { ...chat, recipientUserId: mina }, null],
    ['a chat', { ...chat, targetId: `${mina}_${me}`.toUpperCase() }, { kind: 'chat', userId: mina }],
    ['a chat of three', { ...chat, targetId: `${mina}_${me}_${target}` }, null],
    ['a chat of others', { ...chat, targetId: `${mina}_${target}` }, null],
    ['a chat with oneself', { ...chat, senderId: me.toUpperCase() }, null],
    ['system messages', { ...event, navigationType: 'SystemMessages', targetId: '' }, { kind: 'inbox' }],
    ['an update', { ...event, navigationType: 'AppUpdate' }, { kind: 'update' }],
    ['a program', member, { kind: 'program', workspace: asMember }],
    ["a coach's program", mentor, null],
    ['without a target', { ...member, targetId: '' }, null],
    ['a workspace that is not there', { ...member, categoryId: 'c3' }, null],
    ['athletes', { ...mentor, navigationType: 'Athletes' }, { kind: 'athletes', workspace: asMentor }],
    ["an athlete's athletes", { ...member, navigationType: 'Athletes' }, null],
    ['athletes of an ended one', { ...mentor, categoryId: 'c2', navigationType: 'Athletes' }, null],
    [
      'home of an ended one',
      { ...mentor, categoryId: 'c2', navigationType: 'SportsHome' },
      { kind: 'home', workspace: ended },
    ],
    ['requests', requests, { kind: 'requests', workspace: asMentor, requestDirection: 'outgoing' }],
    ['requests in no direction', { ...requests, requestDirection: 'Incoming' }, null],
    ['an approval', approved, { kind: 'profile', workspace: asMember, userId: mina }],
    ['an approval by nobody', { ...approved, counterpartUserId: 'x', navigationType: 'SportsHome' }, null],
    [
      "a coach's approval",
      { ...approved, workspaceRole: 'mentor', navigationType: 'Athletes' },
      { kind: 'athletes', workspace: asMentor },
    ],
  ])('%s', (_, payload, destination) => {
    const notification = PushNotification.parse(payload, now)
    expect(
      notification && resolveNotificationDestination(notification, me, [asMember, asMentor, ended]),
    ).toEqual(destination ?? { kind: 'appOnly' })
  })
})
