/*
 * Checks what becomes of edits, deletions and cleared conversations on the phone, at the friend
 * and in the phone's database. Each test gets a fresh connected phone, changes something through
 * the use cases and then compares both sides, often after a lost connection, a restart or a fault
 * ordered from the local services. A fault has to be ordered before the request or event that it
 * is meant to hit. Restarting returns a new phone object, which has to replace the shared variable
 * because the helpers read it whenever they are called. Changes that travel to the service are
 * polled for, while plain expectations check what must hold at once.
 */
import { firstValueFrom } from 'rxjs'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { ConversationHistorySync } from '@/application/chat/catching_up/conversation_history_sync'
import { DeleteChatUseCase } from '@/application/chat/chats/delete_chat_use_case'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import {
  type DeletePrivateMessageParams,
  DeletePrivateMessageUseCase,
} from '@/application/chat/messages/delete_private_message_use_case'
import { EditPrivateMessageUseCase } from '@/application/chat/messages/edit_private_message_use_case'
import { SendPrivateMessageUseCase } from '@/application/chat/messages/send_private_message_use_case'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import type { Result } from '@/core/errors/result'
import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { refusedTextKeyPrefix, takenBackKeyPrefix } from '@/domain/settings/user_setting_keys'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { wait } from '@/platform/promises/wait'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
let phone: ConnectedPhone

beforeEach(async () => {
  phone = await phones.take()
})

/** Writes a message and returns its local id, without waiting until it is sent. */
async function write(text: string, ttlSeconds?: number): Promise<number> {
  // Without ttlSeconds this is an ordinary message. With it the message is a timed one, and
  // several tests below send both kinds because they answer differently to edits and deletions.
  const payload = { ...plainPayload(text, ttlSeconds), encryptionType: 'e2ee' } as const
  const params = { receiverId: friend.id, payload, type: 'text' } as const
  const sent = await phone.get(SendPrivateMessageUseCase).call(coach.id, params)
  // A failed send gives NaN instead of throwing, so a test notices the failure later, when nothing
  // is found under that id.
  return (sent.ok && sent.value.id) || Number.NaN
}

/**
 * Writes a message and waits until it carries a messageId, the sign that the service has accepted
 * it. Offline this would poll until it times out, so tests use write there.
 */
async function send(text: string, ttlSeconds?: number): Promise<number> {
  const localId = await write(text, ttlSeconds)
  const find = () => phone.get(PrivateMessageRepository).findByLocalId(localId)
  await expect.poll(find).toMatchObject({ messageId: expect.any(String) })
  return localId
}

/**
 * Reduces a result to one string, so that success and the particular failure can be compared in
 * the same way.
 */
const answerOf = (result: Result<void>) => (result.ok ? 'done' : result.failure.messageKey)

/**
 * A message that was never edited has revision 0, hence the default. After one accepted edit it
 * has revision 1, and a further edit has to pass 1 or it is answered with a revision conflict.
 */
const edit = async (localId: number, text: string, expectedRevision = 0) =>
  answerOf(await phone.get(EditPrivateMessageUseCase).call(coach.id, { localId, text, expectedRevision }))

/**
 * Without options the message goes from this device alone. The options choose deletion for
 * everybody or cancelling a message that is still waiting to be sent.
 */
const remove = async (localId: number, options: Omit<DeletePrivateMessageParams, 'localId'> = {}) =>
  answerOf(await phone.get(DeletePrivateMessageUseCase).call(coach.id, { localId, ...options }))

/** Returns the command to clear the conversation if the user still has to decide about it; null otherwise. */
async function asked({ get } = phone) {
  // Takes the current value of the watched map and then unsubscribes. The default parameter is
  // evaluated at each call, so after a restart this asks the new phone.
  const undecided = await firstValueFrom(get(ChatCommandRepository).watchUndecided(coach.id))
  return undecided.get(friend.id) ?? null
}

/** Returns the user's own messages twice: as this phone shows them, and as the friend sees them. */
async function words() {
  const messages = await phone
    .get(PrivateMessageRepository)
    .getMessages({ accountId: coach.id, peerId: friend.id })
  // The repository returns the newest message first. Reversing gives the order of writing, which
  // is how the expected lists are written. Messages from the friend are left out.
  const own = messages.filter(({ senderId }) => senderId === coach.id).toReversed()
  const opened = await phone.get(DecryptMessageListUseCase).call(own)
  // A message that cannot be decrypted stays in the list as null, so it shows up as a difference
  // instead of silently shortening the list.
  const here = opened.map(({ status, message }) => (status === 'success' ? message.payload.content : null))
  return [here, phones.services.residents.sees(coach.id).map(({ text }) => text)]
}

it('edits a message here at once, and for the peer as soon as there is a connection', async () => {
  const [ordinary, timed] = [await send('سلم'), await send('زود می‌رد', 300)]
  phone.device.connectivity.setOnline(false)
  expect(await edit(ordinary, 'سلام')).toBe('done')
  expect(await edit(timed, 'زود می‌رود')).toBe('done')
  const mended = ['سلام', 'زود می‌رود']
  // Offline, the phone already shows both corrections while the friend still has the texts as
  // first sent.
  expect(await words()).toEqual([mended, ['سلم', 'زود می‌رد']])
  // Restarting before the connection returns shows that waiting edits are stored and do not live
  // in memory alone.
  phone = await phones.restart(phone)
  phone.device.connectivity.setOnline(true)
  // Timers are faked in these tests, so work that is delayed after a reconnection needs the clock
  // to be moved by hand.
  vi.advanceTimersByTime(1_500)
  await expect.poll(words).toEqual([mended, mended])
  // The earlier edit raised the message to revision 1, so the default of 0 is out of date and is
  // refused. The next line passes 1 and succeeds.
  expect(await edit(ordinary, 'سلام!')).toBe('chat.error.revision_conflict')
  expect(await edit(ordinary, 'سلام!', 1)).toBe('done')
  await expect.poll(words).toEqual([
    ['سلام!', mended[1]],
    ['سلام!', mended[1]],
  ])
})

it('keeps the last of several edits, even if an earlier one is refused', async () => {
  const [first, timed] = [await send('1'), await send('2', 300)]
  const answer = { status: 409, body: { reason: 'push_failed' } }
  // Edits both messages in turn, three times each, all with the expected revision 0. They succeed
  // because an edit that is still waiting does not raise the revision.
  const type = async () => {
    for (const text of ['a', 'b', 'c']) {
      expect(await edit(first, text)).toBe('done')
      expect(await edit(timed, text)).toBe('done')
    }
  }
  phone.device.connectivity.setOnline(false)
  await type()
  phone = await phones.restart(phone)
  // An order without times hits a single request. One of the waiting edits is refused, and the
  // last text has to win all the same.
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  const all = [
    ['c', 'c'],
    ['c', 'c'],
  ]
  // Checked without polling: whatever the service answers, the phone must not fall back to an
  // earlier text in between.
  expect((await words())[0]).toEqual(['c', 'c'])
  await expect.poll(words).toEqual(all)
  const refused = () => phone.get(UserSettingRepository).getByKeyPrefix(refusedTextKeyPrefix(friend.id))
  // A refused text is kept under this prefix. None may be left here, because the last edit of each
  // message was accepted in the end.
  expect(await refused()).toEqual({ ok: true, value: [] })
})

it('keeps no earlier text of an edited message in the database', async () => {
  const localId = await send('1')
  const { database } = phone.device
  // Reads the raw column and not the decrypted message, so the test sees exactly what is stored on
  // the device.
  const storedWords = async () =>
    (await database.first<{ value: string }>('SELECT value FROM private_messages WHERE id=?', [localId]))
      ?.value
  const before = await storedWords()
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  await edit(localId, '2')
  // The refusal puts the stored value back to what it was before the edit. The next edit then
  // starts from that state.
  await expect.poll(storedWords).toBe(before)
  await edit(localId, '3')
  await expect.poll(words).toEqual([['3'], ['3']])
  const commands = () => database.all('SELECT * FROM chat_pending_command')
  // A waiting command can hold the previous value in its body, so an earlier text is gone only
  // when this table is empty too.
  await expect.poll(commands).toEqual([])
})

it('restores an edit that was dropped for a deletion, if the deletion is refused', async () => {
  const localId = await send('1')
  phone.device.connectivity.setOnline(false)
  await edit(localId, 'one')
  // The deletion takes the place of the edit that is still waiting. Neither has reached the
  // service, so the edit must be remembered in case the deletion fails.
  await remove(localId, { forEveryone: true })
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(words).toEqual([['one'], ['one']])
  // The first request is the refused deletion and the second is the restored edit. A third would
  // mean that the edit had also been sent before the deletion.
  expect(phones.services.received.find('PUSH', 'chat.mutate')).toHaveLength(2)
})

it.each<[how: string, change: (localId: number) => Promise<unknown>]>([
  ['deleted for everybody', (localId) => remove(localId, { forEveryone: true })],
  ['deleted here', (localId) => remove(localId)],
  ['edited', (localId) => edit(localId, 'harmless')],
])('removes the text of a message that was %s from the replies that quote it', async (_, change) => {
  const [localId, replyId] = [await send('secret'), await send('reply')]
  const repository = phone.get(PrivateMessageRepository)
  const { messageId = null, payload } = (await repository.findByLocalId(localId)) ?? {}
  const stub = { messageId, senderId: coach.id, sendDateTime: 1, value: payload, messageType: 'text' }
  const { database } = phone.device
  // Written straight into the table because the send helper cannot produce a reply. The stub holds
  // the complete payload of the quoted message, which is the copy that has to disappear.
  await database.run('UPDATE private_messages SET reply_stub=? WHERE id=?', [JSON.stringify(stub), replyId])
  const quote = async () => (await repository.findByLocalId(replyId))?.replyStub
  // Makes sure that the quote can be read before the change. Otherwise the null expected below
  // could come from a stub that was never stored properly.
  expect(await quote()).toMatchObject({ messageId, value: payload })
  await change(localId)
  // The reference to the quoted message stays and its content goes, so the reply still knows what
  // it answered.
  await expect.poll(quote).toMatchObject({ messageId, value: null })
})

it.each([
  ['for everybody', () => ({ forEveryone: true })],
  ['here', () => ({})],
])('deletes the refused edit of a message that is deleted %s', async (_, options) => {
  const localId = await send('1')
  const answer = { status: 409, body: { reason: 'push_failed' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer })
  await edit(localId, 'secret')
  // Collects both places where a refused edit leaves text: the settings under the refused prefix,
  // and commands whose body still holds a previous value.
  const left = async () => [
    ...(await phone.device.database.all('SELECT * FROM user_settings WHERE setting_key LIKE ?', [
      `${refusedTextKeyPrefix(friend.id)}%`,
    ])),
    ...(await phone.device.database.all(
      "SELECT * FROM chat_pending_command WHERE body LIKE '%previousValue%'",
    )),
  ]
  await expect.poll(left).toHaveLength(2)
  await remove(localId, options())
  // Checked without polling, so the deletion has to remove these rows before its call returns, not
  // at some later time.
  expect(await left()).toEqual([])
})

it.each<[why: string, text: string, isSent: boolean]>([
  ['the new text is empty', ' \n', true],
  ['the new text is too long', 'ا'.repeat(5001), true],
  ['the server does not have it yet', 'سلام', false],
])('refuses to edit a message when %s', async (_, text, isSent) => {
  // Both cases about the text use a message that the service has, so the text alone can cause the
  // refusal. The third case uses a valid text on a message written offline, so there the missing
  // messageId is the cause.
  const first = await send('1')
  phone.device.connectivity.setOnline(false)
  expect(await edit(isSent ? first : await write('2'), text)).toBe('errors.validation')
})

it('deletes messages for everybody, or only on this device', async () => {
  const [forAll, timed, here] = [await send('1'), await send('2', 300), await send('3')]
  await send('4')
  expect(await remove(forAll, { forEveryone: true })).toBe('done')
  expect(await remove(timed, { forEveryone: true })).toBe('done')
  expect(await remove(here)).toBe('done')
  // Deleting the same message again is no error. The second call also answers that it is done.
  expect(await remove(here)).toBe('done')
  // Of four messages, '1' and '2' are gone on both sides. '3' was deleted on this device alone, so
  // the friend still sees it.
  await expect.poll(words).toEqual([['4'], ['3', '4']])
})

it('keeps a timed message that cannot be deleted for everybody, and says why', async () => {
  const localId = await send('1', 300)
  // For a timed message the use case waits for the service and reports its refusal. An ordinary
  // message disappears at once and comes back if the service refuses, as a later test shows.
  const taken = () => remove(localId, { forEveryone: true })
  const answer = (reason: string, outcome = 'known') => {
    const fault = { answer: { status: 409, body: { reason, outcome, retryAfterMs: 0 } } }
    phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', ...fault })
  }
  answer('busy')
  expect(await taken()).toBe('errors.rate_limit')
  answer('push_failed')
  expect(await taken()).toBe('chat.error.change_failed')
  // With an unknown outcome the service may or may not have deleted the message, so the user gets
  // a different answer than after a definite refusal.
  answer('timeout', 'unknown')
  expect(await taken()).toBe('errors.unanswered_repeat')
  phone.device.connectivity.setOnline(false)
  expect(await taken()).toBe('errors.network')
  phone = await phones.restart(phone)
  expect(await taken()).toBe('errors.network')
  // After five failed attempts the message is still there on both sides. No attempt may hide it
  // before the service has agreed.
  expect(await words()).toEqual([['1'], ['1']])
})

it.each([true, false])(
  'clears a conversation at once when offline, and never sends the messages that were waiting (deletes the chat: %s)',
  async (removeConversation) => {
    await send('1')
    phone.device.connectivity.setOnline(false)
    // Never leaves the phone: the clearing that follows removes it while it is still waiting to be
    // sent.
    await write('2')
    const params = { peerId: friend.id, forEveryone: true, removeConversation }
    expect(answerOf(await phone.get(DeleteChatUseCase).call(coach.id, params))).toBe('done')
    // The phone is cleared at once, while the friend keeps '1' until the clearing reaches the
    // service.
    expect(await words()).toEqual([[], ['1']])
    await write('3')
    phone = await phones.restart(phone)
    phone.device.connectivity.setOnline(true)
    vi.advanceTimersByTime(1_500)
    // Lists what has arrived at the friend, including texts that were cleared afterwards. The
    // missing '2' proves that it was never sent, and not merely cleared in time.
    await expect.poll(() => phones.services.residents.read.map(({ text }) => text)).toEqual(['1', '3'])
    // The last message was written after the clearing, and reached the service after it. So it was not cleared.
    await expect.poll(words).toEqual([['3'], ['3']])
  },
)

it.each([
  [true, 'goes too'],
  [false, 'stays'],
])(
  'asks the user before an offline clearing also clears newer messages (deletes the chat: %s; the user decides: what is new %s)',
  async (removeConversation, answer) => {
    const { received, residents } = phones.services
    const conversation = { accountId: coach.id, peerId: friend.id }
    const params = { peerId: friend.id, forEveryone: true, removeConversation }
    const clear = () => phone.get(DeleteChatUseCase).call(coach.id, params)
    const here = async () =>
      (await phone.get(PrivateMessageRepository).getMessages(conversation)).map(({ messageId }) => messageId)
    const commands = () => received.find('PUSH', 'chat.mutate').length
    const old = residents.say(coach.id, 'old')
    await expect.poll(here).toEqual([old])
    await send('1')
    phone.device.connectivity.setOnline(false)
    await clear()
    // Reaches the service while the phone is offline, after the user has cleared the conversation.
    // The user cannot have meant this message, which is why the phone has to ask.
    const unseen = residents.say(coach.id, 'new')
    phone = await phones.restart(phone)
    phone.device.connectivity.setOnline(true)
    vi.advanceTimersByTime(1_500)
    await expect.poll(asked).toMatchObject({ scope: 'everyone' })
    // What the user saw when clearing stays hidden, and the newer message appears, although the
    // service has not cleared anything yet.
    await expect.poll(here).toEqual([unseen])
    const later = await send('2')
    expect(await edit(later, '2!')).toBe('done')
    // The friend still sees '1' because the clearing is held back. Sending and editing go on
    // normally while the question is open.
    await expect.poll(words).toEqual([['2!'], ['1', '2!']])

    phone = await phones.restart(phone)
    // The open question has to survive a restart, or the clearing would be lost without a
    // decision.
    expect(await asked()).toMatchObject({ scope: 'everyone' })
    const before = commands()
    if (answer === 'stays') {
      // Dropping the question settles it without a request to the service. The count of changes
      // stays the same for the next 20 seconds, and the friend keeps '1'.
      await phone.get(ChatCommandRepository).dropUndecided(conversation)
      await vi.advanceTimersByTimeAsync(20_000)
      expect(commands()).toBe(before)
      expect(await words()).toEqual([['2!'], ['1', '2!']])
    } else {
      // Clearing once more is how the user agrees. It covers everything visible by then, including
      // the newer messages.
      await clear()
      await expect.poll(words).toEqual([[], []])
    }
    expect(await asked()).toBeNull()
  },
)

describe('clearing a conversation', () => {
  const conversation = { accountId: coach.id, peerId: friend.id }
  // Clears for everybody and keeps the chat unless the options say otherwise. They are spread
  // last, so they override these defaults.
  const clear = ({ get } = phone, options = {}) =>
    get(DeleteChatUseCase).call(coach.id, {
      peerId: friend.id,
      forEveryone: true,
      removeConversation: false,
      ...options,
    })
  const here = async ({ get } = phone) =>
    (await get(PrivateMessageRepository).getMessages(conversation)).map(({ messageId }) => messageId)
  // Goes online and moves the faked clock past the delay before the phone resumes its work. The
  // phone is a parameter because some tests use a second one.
  const comeBack = ({ device }: ConnectedPhone) => {
    device.connectivity.setOnline(true)
    vi.advanceTimersByTime(1_500)
  }

  it('asks before it also clears messages that the user has written on another phone since', async () => {
    await send('1')
    const tablet = await phones.take()
    // The tablet has to know the chat before it goes offline, or it would have nothing to clear.
    await expect.poll(() => tablet.get(ChatRepository).getChatsPageForUser(coach.id)).toHaveLength(1)
    tablet.device.connectivity.setOnline(false)
    await clear(tablet)
    // Sent from the phone while the tablet is offline. It is the user's own message, and yet the
    // tablet has not seen it, so the clearing there must not take it along.
    await send('2')
    comeBack(tablet)
    await expect.poll(() => asked(tablet)).toMatchObject({ scope: 'everyone' })
    expect(await words()).toEqual([
      ['1', '2'],
      ['1', '2'],
    ])
  })

  const chats = () => phone.get(ChatRepository).getChatsPageForUser(coach.id)
  const cleared = { lastMessage: chatPreviewMarkers.historyCleared }

  it.each([
    [true, 'come'],
    [false, 'come'],
    [false, 'never come'],
  ])(
    'asks before it also clears unread messages that only the chat list has shown (deletes the chat: %s; the messages themselves %s)',
    async (removeConversation, what) => {
      const { faults, received, residents } = phones.services
      const commands = () => received.find('PUSH', 'chat.mutate').length
      const old = residents.say(coach.id, 'old')
      await expect.poll(here).toEqual([old])
      phone.device.connectivity.setOnline(false)
      const path = 'ordinary.delivery.response'
      // Suppresses the delivery of the messages themselves, so that the chat list is the one place
      // where the phone learns of them. The high count keeps this up until the faults are cleared.
      faults.order({ method: 'EVENT', path, times: 1_000, answer: 'silent' })
      const unread = ['1', '2', '3'].map((text) => residents.say(coach.id, text))
      comeBack(phone)
      // The list names the third unread message as the latest, although none of the three is
      // stored on the phone.
      await expect.poll(chats).toMatchObject([{ lastMessageId: unread[2] }])

      phone.device.connectivity.setOnline(false)
      await clear(phone, { removeConversation })
      phone = await phones.restart(phone)
      // Locally the clearing takes effect at once: no messages remain, and the chat is either gone
      // or shows the marker for a cleared history.
      expect([await here(), await chats()]).toMatchObject([[], removeConversation ? [] : [cleared]])
      if (what === 'come') faults.clear()
      comeBack(phone)
      await expect.poll(() => asked()).toMatchObject({ scope: 'everyone' })
      if (what === 'come') {
        await expect.poll(async () => (await here()).toReversed()).toEqual(unread)
        await expect.poll(chats).toMatchObject([{ unreadMessageCount: 3 }])
      }
      // The question has to come before the clearing is sent. A request at this point would
      // already have deleted the unread messages for both sides.
      expect(commands()).toBe(0)
      await clear(phone, { removeConversation })
      // The second clearing is the user's consent, and it leads to a single request, not to one
      // for each time the user cleared.
      await expect.poll(commands).toBe(1)
      expect([await asked(), await here()]).toEqual([null, []])
    },
  )

  it.each<[what: string, isClearingBusy: boolean]>([
    ['the clearing', true],
    ['another question', false],
  ])('takes no messages along that come while a busy service holds up %s', async (_, isClearingBusy) => {
    const { faults, received, residents } = phones.services
    const old = residents.say(coach.id, 'old')
    await expect.poll(here).toEqual([old])
    // Either the clearing itself is told to wait 8 seconds, or a history request is, which makes
    // the clearing wait behind it.
    const path = isClearingBusy ? 'chat.mutate' : 'sync.history.messages.request'
    const answer = { status: 409, body: { reason: 'busy', retryAfterMs: 8_000 } }
    faults.order({ method: 'PUSH', path, answer })
    // The late answer leaves time to start the other request before the phone can go on with the
    // clearing.
    faults.order({ method: 'EVENT', path: 'inbox.reconcile.response', delay: 200 })
    await clear()
    // Hides the outer helper of the same name. Here it lists the events of all requests that the
    // service has received, in order.
    const asked = () => received.find('PUSH', '*').map((push) => push.path)
    // The phone asks for the newest message before it sends the clearing.
    await expect.poll(() => asked().at(-1)).toBe('inbox.reconcile.request')
    // Watches a conversation with somebody else, whose history request then meets the busy answer.
    // The conversation being cleared is not touched by it.
    if (!isClearingBusy) phone.get(ConversationHistorySync).watch({ ...conversation, peerId: athlete.id })
    await expect.poll(() => asked().at(-1)).toBe(path)
    await wait(500)
    // Arrives after the phone has asked what is newest, but before the clearing goes through. It
    // must therefore count as newer than the clearing.
    const since = residents.say(coach.id, 'new')
    // Outlasts the pause of 8 seconds, so the held-up request is repeated and the clearing can
    // finish.
    await vi.advanceTimersByTimeAsync(20_000)
    const isSettled = async () => !(await phone.get(ChatCommandRepository).hasUnresolvedControl(conversation))
    await expect.poll(isSettled).toBe(true)
    // The old message is gone and the new one has survived, so the clearing reached no further
    // than what was newest when the phone asked.
    await expect.poll(here).toEqual([since])
  })

  it('does not ask about messages that another phone has received, even if only the chat list has shown them here', async () => {
    const old = phones.services.residents.say(coach.id, 'old')
    await expect.poll(here).toEqual([old])
    const tablet = await phones.take()
    await expect.poll(() => tablet.get(ChatRepository).getChatsPageForUser(coach.id)).toHaveLength(1)
    // The tablet knows the chat from the list but holds none of its messages. The other phone has
    // received the message, so clearing from the tablet raises no question.
    expect(await here(tablet)).toEqual([])
    await clear(tablet)
    await expect.poll(here).toEqual([])
  })

  const answer = (body: object) => ({
    method: 'EVENT' as const,
    path: 'inbox.reconcile.response',
    answer: { status: 200, body },
  })
  // One such pause fits into a minute, but two in a row take 80 seconds. A phone that obeyed each
  // of them would hold up new messages for too long.
  const busy = { status: 409, body: { reason: 'busy', retryAfterMs: 40_000 } }
  const silence: FaultOrder = { method: 'EVENT', path: 'inbox.reconcile.response', answer: 'silent' }
  // The optional third value is how many milliseconds a connection lasts before the test breaks
  // it. It checks that the limit is not counted afresh with each new connection.
  it.each<[how: string, fault: FaultOrder, connected?: number]>([
    ['is silent', silence],
    ['is silent on one connection after the other', silence, 40_000],
    ['does not get the question', { method: 'PUSH', path: 'inbox.*', answer: 'silent' }],
    [
      'refuses',
      { method: 'PUSH', path: 'inbox.*', answer: { status: 409, body: { reason: 'push_failed' } } },
    ],
    ['gives an unreadable answer', answer({ conversations: [{}], remainingPeers: [] })],
    ['never reports on the conversation', answer({ conversations: [], remainingPeers: [friend.id] })],
    ['does not report the changes', { method: 'EVENT', path: 'chat.*.response', answer: 'silent' }],
    ['demands long pauses', { method: 'PUSH', path: 'inbox.*', answer: busy }],
  ])(
    'delays new messages for a minute at most, and then asks the user, when the service %s',
    async (_, fault, connected = Number.POSITIVE_INFINITY) => {
      const { faults, residents } = phones.services
      residents.moment = 1_000_000
      await send('1')
      phone.device.connectivity.setOnline(false)
      await clear(phone, { removeConversation: true })
      // Waits behind the undecided clearing. When it arrives at the friend, the phone has stopped
      // waiting for the service.
      await write('2')
      // Repeated often enough to last until the faults are cleared, so no retry can succeed by
      // chance in between.
      faults.order({ ...fault, times: 1_000 })
      phone = await phones.restart(phone)
      comeBack(phone)
      const begunAt = performance.now()
      let connectedAt = begunAt
      // Each poll moves the clock on by one second, so a minute passes within a short test. Where
      // a limit is given, the connection is replaced once it has lasted longer than that.
      const later = async () => {
        await vi.advanceTimersByTimeAsync(1_000)
        if (performance.now() - connectedAt > connected) {
          phone.device.connectivity.setOnline(false)
          comeBack(phone)
          connectedAt = performance.now()
        }
        return residents.read.map(({ text }) => text)
      }
      await expect.poll(later, { timeout: 10_000 }).toEqual(['1', '2'])
      // More than the minute in the title, which leaves room for steps of one second and for
      // reconnecting.
      expect(performance.now() - begunAt).toBeLessThan(80_000)
      expect(await asked()).toMatchObject({ action: 'deleteConversation' })
      faults.clear()
      // Lets pauses that the faults have caused run out, so that the clearing below meets a
      // service that answers again.
      await vi.advanceTimersByTimeAsync(60_000)
      await clear(phone, { removeConversation: true })
      await expect.poll(words).toEqual([[], []])
    },
  )

  it('does not ask if the service says what is newest after several tries', async () => {
    // Keeps the friend from answering. Otherwise the user would be asked about the new message.
    phones.services.residents.moment = 1_000_000
    await send('1')
    const path = 'inbox.reconcile.response'
    // The first three answers are lost and a later one arrives. The phone has to keep trying
    // before it gives up and asks the user.
    phones.services.faults.order({ method: 'EVENT', path, times: 3, answer: 'silent' })
    await clear()
    const later = async () => {
      await vi.advanceTimersByTimeAsync(1_000)
      return words()
    }
    await expect.poll(later, { timeout: 5_000 }).toEqual([[], []])
    expect(await asked()).toBeNull()
  })

  it('brings a deleted chat back to the list to ask about it, if the service does not say what is newest', async () => {
    await send('1')
    phones.services.faults.order({ ...answer({ conversations: [{}] }), times: 1_000 })
    await clear(phone, { removeConversation: true })
    // The chat was removed at once, but a question needs a place in the list. It returns with the
    // marker for a cleared history and not with its old text.
    await expect.poll(chats).toMatchObject([cleared])
  })

  it('does not ask about newer messages if the conversation was cleared already, and only the answer was lost', async () => {
    await send('1')
    phones.services.faults.order({ method: 'EVENT', path: 'chat.mutation.result', answer: 'silent' })
    await clear()
    // The service has carried out the clearing although the phone never got the answer. To the
    // phone, the change is still open.
    await expect.poll(words).toEqual([[], []])
    // Arrives between the clearing and its repetition. The phone must not take it for a message
    // that the repeated clearing would delete.
    const since = phones.services.residents.say(coach.id, 'new')
    await vi.advanceTimersByTimeAsync(60_000)
    const isSettled = async () => !(await phone.get(ChatCommandRepository).hasUnresolvedControl(conversation))
    await expect.poll(isSettled).toBe(true)
    // The repetition neither removes the new message nor leads to a question, so the service's
    // earlier clearing counts as the end of the change.
    await expect.poll(here).toEqual([since])
    expect(await asked()).toBeNull()
  })

  it.each<[how: string, clearAgain: (tablet: ConnectedPhone) => Promise<unknown>]>([
    ['on another phone', (tablet) => clear(tablet)],
    ['on another phone, with the chat', (tablet) => clear(tablet, { removeConversation: true })],
    ['only on this phone', () => clear(phone, { forEveryone: false })],
  ])('stops asking once the newer messages have been cleared, too, %s', async (_, clearAgain) => {
    await send('1')
    const tablet = await phones.take()
    phone.device.connectivity.setOnline(false)
    await clear()
    const since = phones.services.residents.say(coach.id, 'new')
    comeBack(phone)
    await expect.poll(asked).toMatchObject({ scope: 'everyone' })
    // The tablet has to hold the newer message before it clears. Otherwise it would have a reason
    // to ask as well, and its clearing would not go through.
    await expect.poll(() => here(tablet)).toContain(since)
    await clearAgain(tablet)
    await expect.poll(here).toEqual([])
    // Once the newer messages are gone there is nothing left to decide, so the question disappears
    // without an answer from the user.
    await expect.poll(asked).toBeNull()
  })
})

it('takes any answer as the end of a change, even if it leaves out what was changed', async () => {
  const [first] = [await send('1'), await send('2')]
  const pushes = (event: string) => phones.services.received.find('PUSH', event).length
  // Counted before the changes because sending may already have caused such requests. The end of
  // the test compares the difference.
  const replays = pushes('chat.conversation.changes.request')
  const bare = { status: 200, body: { peerUserId: null, events: null } }
  // Two answers, one for the edit and one for the clearing. Both report success without naming the
  // message or the conversation.
  phones.services.faults.order({ method: 'EVENT', path: 'chat.mutation.result', times: 2, answer: bare })
  const unnamed = { status: 200, body: { peerUserId: null } }
  phones.services.faults.order({ method: 'EVENT', path: 'chat.*.response', times: 3, answer: unnamed })
  await edit(first, '1!')
  const revision = async () => (await phone.get(PrivateMessageRepository).findByLocalId(first))?.revision
  // The phone knows from its own command what was changed, so the revision rises although the
  // answer does not mention it.
  await expect.poll(revision).toBe(1)
  await phone
    .get(DeleteChatUseCase)
    .call(coach.id, { peerId: friend.id, forEveryone: true, removeConversation: false })
  await send('3')
  await vi.advanceTimersByTimeAsync(60_000)
  // One request for the edit and one for the clearing. More of them after a minute would mean that
  // the phone did not accept the bare answers and kept repeating the changes.
  expect(pushes('chat.mutate')).toBe(2)
  // Equals the number of incomplete responses ordered above. The exact count shows that they do
  // not start an endless series of requests.
  expect(pushes('chat.conversation.changes.request')).toBe(replays + 3)
})

it.each<[what: string, takeBack: (localId: number) => Promise<unknown>]>([
  ['deleted', (localId) => remove(localId)],
  [
    'cleared',
    () =>
      phone
        .get(DeleteChatUseCase)
        .call(coach.id, { peerId: friend.id, forEveryone: false, removeConversation: false }),
  ],
])('a text that was %s before its acknowledgement arrived does not come back', async (_, takeBack) => {
  phones.services.residents.moment = 60_000
  // The service takes the message but the phone never hears of it, so the phone still regards the
  // text as unsent when the user takes it back.
  phones.services.faults.order({ method: 'EVENT', path: 'send.success.message', answer: 'silent' })
  const localId = await write('1')
  // Waits until the friend has the message. Going offline earlier could stop it from being sent,
  // and there would be no missing acknowledgement to test.
  await expect.poll(() => phones.services.residents.read).toHaveLength(1)
  phone.device.connectivity.setOnline(false)
  await takeBack(localId)
  phone = await phones.restart(phone)
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  const takenBack = () => phone.get(UserSettingRepository).getByKeyPrefix(takenBackKeyPrefix)
  // What is noted under this prefix has to be gone in the end, which shows that the late
  // acknowledgement was matched with the message taken back.
  await expect.poll(takenBack).toEqual({ ok: true, value: [] })
  expect((await words())[0]).toEqual([])
  const shown = () => phone.device.database.first<{ text: string }>('SELECT last_message AS text FROM chats')
  // The written payload contains 'e2ee' as its encryption type, so finding it in the preview would
  // mean that the payload had come back into the chat list. A missing chat counts as an empty
  // text.
  await expect.poll(async () => (await shown())?.text ?? '').not.toContain('e2ee')
})

it('clears a conversation that the service does not know, and does not hold up new messages for it', async () => {
  // A readable answer that neither lists the conversation nor announces it for later. This differs
  // from the cases above, where the conversation is among the remaining peers.
  const nothing = { status: 200, body: { conversations: [], remainingPeers: [] } }
  const path = 'inbox.reconcile.response'
  phones.services.faults.order({ method: 'EVENT', path, times: 1_000, answer: nothing })
  const params = { peerId: friend.id, forEveryone: true, removeConversation: true }
  await phone.get(DeleteChatUseCase).call(coach.id, params)
  await write('1')
  await vi.advanceTimersByTimeAsync(60_000)
  // The new message reaches the friend and stays, so the clearing neither blocks it nor removes it
  // afterwards.
  await expect.poll(words).toEqual([['1'], ['1']])
})

it('changes a message while the clearing of another conversation is still unanswered', async () => {
  const first = await send('1')
  phones.services.faults.order({ method: 'EVENT', path: 'chat.mutation.result', answer: 'silent' })
  const params = { peerId: athlete.id, forEveryone: true, removeConversation: true }
  await phone.get(DeleteChatUseCase).call(coach.id, params)
  // Waits until the clearing has been sent, so that the one lost answer belongs to it. If the edit
  // went first, its own answer would be lost and the test would prove nothing.
  await expect.poll(() => phones.services.received.find('PUSH', 'chat.mutate')).toHaveLength(1)
  await edit(first, '1!')
  await expect.poll(words).toEqual([['1!'], ['1!']])
})

it('sends only a few changes at a time, to stay within the limits of the service', async () => {
  const { faults, received, residents } = phones.services
  const people = residents.fillInbox(coach.id, { people: 12, messages: 12 })
  const chats = () => phone.device.database.all('SELECT * FROM chats')
  await expect.poll(chats).toHaveLength(12)
  phone.device.connectivity.setOnline(false)
  const options = { forEveryone: true, removeConversation: true }
  for (const peerId of people) await phone.get(DeleteChatUseCase).call(coach.id, { peerId, ...options })
  // Four answers are lost, as many as the phone sends at a time. All places are then taken by
  // changes that are still waiting.
  faults.order({ method: 'EVENT', path: 'chat.mutation.result', times: 4, answer: 'silent' })
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  const asked = () => received.find('PUSH', 'chat.mutate')
  await expect.poll(asked).toHaveLength(4)
  await vi.advanceTimersByTimeAsync(5_000)
  // With 12 clearings waiting, still no fifth request goes out after 5 seconds, because none of
  // the first four has been answered.
  expect(asked()).toHaveLength(4)
  await vi.advanceTimersByTimeAsync(60_000)
  // The lost answers must not block the queue for good: within the minute, places become free and
  // all 12 changes are settled.
  await expect.poll(() => phone.get(ChatCommandRepository).pending(coach.id)).toEqual([])
})

it('shows a message again if the service refuses to delete it for everybody', async () => {
  const localId = await send('1')
  const refusal = { status: 409, body: { reason: 'conversation_permission_denied' } }
  phones.services.faults.order({ method: 'PUSH', path: 'chat.mutate', answer: refusal })
  // Done means here that the deletion was accepted on the phone, not that the service has agreed.
  // The refusal arrives later and brings the message back.
  expect(await remove(localId, { forEveryone: true })).toBe('done')
  expect(await words()).toEqual([[], ['1']])
  await expect.poll(words).toEqual([['1'], ['1']])
})

it('never sends a message that was cancelled, and says when it is too late to cancel', async () => {
  const sent = await send('1')
  phone.device.connectivity.setOnline(false)
  // Written offline so that it is certainly still waiting when it is cancelled. The message after
  // it checks that the rest of the queue is sent all the same.
  const stopped = await write('2')
  await write('3')
  expect(await remove(stopped, { cancelSending: true })).toBe('done')
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  const left = ['1', '3']
  await expect.poll(words).toEqual([left, left])
  // Too late, since the friend already has it. The answer is an error and the message stays on
  // both sides, instead of being deleted in some other way.
  expect(await remove(sent, { cancelSending: true })).toBe('chat.error.already_sent')
  expect(await words()).toEqual([left, left])
})
