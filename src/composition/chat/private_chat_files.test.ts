/*
 * Plays the sending of pictures, videos and voice messages through whole chats, on phones whose
 * services, files and server answers the tests can disturb. A test usually takes a phone, opens a
 * chat with `open`, sends something, and polls the chat's state or its collected effects until
 * they match. Ending a phone and taking another one with the same device plays a restart of the
 * application. Trouble comes from ordered answers, from spies that fail once, and from
 * `Interruption`, which ends the application at a chosen call.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { MessageFileTransfers } from '@/application/chat/files/message_file_transfers'
import { type MicrophonePermission, VoiceRecorder } from '@/application/media/voice_recorder'
import { Interruption } from '@/composition/test/interruption'
import { content, folderOf, type MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { recordedVoice } from '@/composition/test/recorded_voice'
import { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { PrivateFileError } from '@/platform/files/private_files'
import { wait } from '@/platform/promises/wait'
import type { PrivateMessageViewModel } from '@/presentation/features/chat/models/private_message_view_model'
import type { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'
import type { PrivateMessageEffect } from '@/presentation/features/chat/private_message_state'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { createPrivateMessageCubit } from './private_message_holders'

const phones = mediaPhones()
/**
 * Filled by `open` and emptied after each test by `splice(0)`, so that no chat is closed again for
 * a later test. Some tests close a chat themselves, so `close` must bear a second call.
 */
const chats: PrivateMessageCubit[] = []

afterEach(() => {
  for (const chat of chats.splice(0)) chat.close()
})

async function open({ services, person }: MediaPhone, peer: { id: string }) {
  const chat = createPrivateMessageCubit(services.get, { accountId: person.id, peerId: peer.id })
  chats.push(chat)
  // Subscribes before the first wait, so effects that are emitted during loading are collected
  // too. The array keeps growing after `open` has returned, which is why tests can poll it.
  const said: PrivateMessageEffect[] = []
  chat.effects.subscribe((effect) => said.push(effect))
  await expect.poll(() => chat.state.status).toBe('success')
  return { chat, said }
}

/**
 * Takes the first entry of the list as the newest message and looks up its file by `localId`. With
 * an empty list the result is undefined, so polls that start before the message exists use `?.`
 * and simply try again.
 */
const newest = ({ state, files }: PrivateMessageCubit) => {
  const [message] = state.messages
  return message && { message, file: files.state.get(message.localId) }
}

const sendPicture = (chat: PrivateMessageCubit) => chat.sendImage(new Blob([content]), 'beach.jpg')

describe('a picture', () => {
  it('is shown at once, sent as soon as possible, and downloaded and seen by the peer', async () => {
    let phone = await phones.take(coach)
    const { chat: before, said } = await open(phone, athlete)
    const { chat: theirs } = await open(await phones.take(athlete), coach)
    // Two refusals cover the attempt made right away and the one after the connection returns. The
    // picture is therefore still unsent when the phone ends, and the restart has to deliver it.
    phones.order('POST', 'Files/InitiateUpload', { answer: 'refused', times: 2 })
    before.setTtl(3600)
    sendPicture(before)
    await expect.poll(() => newest(before)?.file?.status).toBe('stopped')
    expect(newest(before)?.message).toMatchObject({ status: 'sending', media: { displayName: 'beach.jpg' } })
    await expect.poll(() => said).toContainEqual({ name: 'notice', messageKey: 'errors.network' })

    before.close()
    // Goes offline first, so that going online is a real change. The chat is closed by now, so the
    // second attempt must come about without it.
    for (const isOnline of [false, true]) phone.device.connectivity.setOnline(isOnline)
    await expect.poll(() => phones.received('POST', '*/Files/InitiateUpload')).toHaveLength(2)
    phone.end()
    phone = await phones.take(coach, phone.device)
    const { chat: mine } = await open(phone, athlete)
    await expect.poll(() => newest(mine)?.message.status).toBe('sentSuccess')
    expect(newest(mine)).toMatchObject({ file: { status: 'done' }, message: { isCovered: true } })

    await expect.poll(() => newest(theirs)?.file?.status).toBe('waiting')
    const message = newest(theirs)?.message
    if (!message) throw new Error('No message')
    await theirs.files.transfer(message.localId)
    expect(newest(theirs)).toMatchObject({
      file: { status: 'done', isHere: true },
      message: { isCovered: true },
    })
    // Downloading left the picture covered. Revealing it is what uncovers it, gives it an
    // `expiresAt` under the timer of 3600 set by the sender, and lets the sender's copy become
    // `seen`.
    theirs.reveal(message)
    await expect
      .poll(() => newest(theirs)?.message)
      .toMatchObject({ isCovered: false, expiresAt: expect.any(Number) })
    await expect.poll(() => newest(mine)?.message.status).toBe('seen')
  })

  it.each<[where: string, tryAgain: (chat: PrivateMessageCubit, message: PrivateMessageViewModel) => void]>([
    ['from its menu', (chat, message) => chat.perform('retry', message)],
    ['with a tap on the picture', (chat, { localId }) => void chat.files.transfer(localId)],
  ])('whose message was refused is sent after a restart when the user retries it %s', async (_, tryAgain) => {
    const phone = await phones.take(coach)
    // This reason makes the message fail at once, whereas the answer `busy` in a later test leaves
    // it at `sending`. The reason also returns as the last part of the message key that the user
    // gets.
    const refusal = { status: 409, body: { reason: 'conversation_permission_denied' } }
    phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer: refusal })
    const before = await open(phone, friend)
    sendPicture(before.chat)
    await expect.poll(() => newest(before.chat)?.message.status).toBe('failed')
    const messageKey = 'chat.error.conversation_permission_denied'
    expect(before.said).toEqual([{ name: 'sendFeedback', messageKey }])
    before.chat.close()
    phone.end()

    const { chat } = await open(await phones.take(coach, phone.device), friend)
    const message = newest(chat)?.message
    // The condition is there for the type checker. If no message had survived the restart, nothing
    // would be retried and the poll below would fail.
    if (message) tryAgain(chat, message)
    await expect.poll(() => newest(chat)?.message.status).toBe('sentSuccess')
  })

  it('is shown from the picked file until the encrypted one is ready', async () => {
    const { chat } = await open(await phones.take(coach), friend)
    // A Set keeps the order of first insertion and drops repeats, so the comparison at the end
    // proves two things: the picked file came before the encrypted one, and no encrypted picture
    // was ever shown without its key, which would have added `sealed: false`.
    const shown = new Set<string>()
    chat.files.stream.subscribe((files) => {
      for (const file of files.values()) {
        if (file?.picture)
          shown.add(file.picture.path === file.path ? `sealed: ${!!file.picture.fileKey}` : 'picked')
      }
    })
    sendPicture(chat)
    await expect.poll(() => newest(chat)?.message.status).toBe('sentSuccess')
    expect([...shown]).toEqual(['picked', 'sealed: true'])
  })

  it('keeps the timer with which it was sent, even if that is changed while the file is copied', async () => {
    const phone = await phones.take(coach)
    const { chat } = await open(phone, friend)
    await chat.setTtl(30)
    const { files } = phone
    // Binds the real method before the spy replaces it. Reading `files.write` later would find the
    // spy, and an unbound copy would lose its `this`.
    const write = files.write.bind(files)
    vi.spyOn(files, 'write').mockImplementationOnce(async (...file) => {
      // Lets the send get under way before the timer is switched off, all of it before the real
      // write begins. The message must still carry 30, the value from the moment of sending.
      await new Promise((resolve) => setTimeout(resolve))
      await chat.setTtl(null)
      return write(...file)
    })
    sendPicture(chat)
    await expect.poll(() => newest(chat)?.message).toMatchObject({ ttlSeconds: 30 })
  })

  it('that has arrived before its message can go is not offered again when its chat is opened anew', async () => {
    const phone = await phones.take(coach)
    // The long `retryAfterMs` keeps the message waiting for the rest of the test, so the chat is
    // opened anew while the file has been uploaded and the message has not been accepted.
    const answer = { status: 409, body: { reason: 'busy', retryAfterMs: 60_000 } }
    phones.services.faults.order({ method: 'PUSH', path: 'send.message', answer })
    const before = await open(phone, friend)
    sendPicture(before.chat)
    await expect.poll(() => phones.received('PUSH', 'send.message')).toHaveLength(1)
    await expect.poll(() => newest(before.chat)?.message.status).toBe('sending')
    before.chat.close()
    const { chat } = await open(phone, friend)
    await expect.poll(() => newest(chat)?.file).toMatchObject({ status: 'done' })
  })

  it('is not sent if the user cancels it during the upload', async () => {
    const phone = await phones.take(coach)
    const { chat, said } = await open(phone, friend)
    // The delay holds the upload open long enough to see it `moving` and cancel it in between.
    phones.order('POST', 'Files/InitiateUpload', { delay: 300 })
    sendPicture(chat)
    await expect.poll(() => newest(chat)?.file?.status).toBe('moving')
    const message = newest(chat)?.message
    if (message) chat.perform('cancelSending', message)
    await expect.poll(() => chat.state.messages).toEqual([])
    // Waits longer than the delayed answer takes. Polling for the absence of a message would
    // succeed at once and miss one that is sent late.
    await new Promise((resolve) => setTimeout(resolve, 500))
    expect(said).toEqual([])
    expect(phones.received('PUSH', 'send.message')).toEqual([])
  })
})

describe('a video that is being copied', () => {
  const selection = { start: null, end: null, width: 320, height: 180 }
  const sendVideo = (chat: PrivateMessageCubit) => chat.sendVideo(new Blob([content]), 'beach.mp4', selection)
  const fullDisk = new PrivateFileError('no_space', 'full')
  const lost = { message: { status: 'failed' }, file: { status: 'lost' } }

  /** Sends a video that is being copied until the test calls `fail`. */
  async function copyVideo(phone: MediaPhone) {
    // The promise's executor runs synchronously, so `fail` already holds the rejecting function
    // when the helper returns it. The empty function merely gives the variable a value until then.
    let fail = () => {}
    const copying = new Promise<void>((_, reject) => {
      fail = () => reject(fullDisk)
    })
    vi.spyOn(phone.files, 'write').mockReturnValueOnce(copying)
    const opened = await open(phone, friend)
    sendVideo(opened.chat)
    await expect.poll(() => newest(opened.chat)?.file).toMatchObject({ status: 'moving' })
    return { ...opened, fail }
  }

  it('is there already, and has failed if the application ends meanwhile', async () => {
    const phone = await phones.take(coach)
    const { chat } = await copyVideo(phone)
    chat.close()
    phone.end()
    const again = await open(await phones.take(coach, phone.device), friend)
    await expect.poll(() => newest(again.chat)).toMatchObject(lost)
  })

  it('has failed if there is no room for it, even if its chat was left meanwhile', async () => {
    const phone = await phones.take(coach)
    const { chat, fail } = await copyVideo(phone)
    // Closes the chat before the copy fails, so the failure has to be stored without an open chat.
    // The next chat then finds the message as `failed` and its file as `lost`.
    chat.close()
    fail()
    const again = await open(phone, friend)
    await expect.poll(() => newest(again.chat)).toMatchObject(lost)
    vi.spyOn(phone.files, 'write').mockRejectedValueOnce(fullDisk)
    await sendVideo(again.chat)
    await expect.poll(() => again.chat.state.messages).toHaveLength(2)
    await expect.poll(() => newest(again.chat)).toMatchObject(lost)
    // Two videos are lost but one notice is expected: the first copy failed before this chat was
    // opened, and the second failed in it.
    expect(again.said).toEqual([{ name: 'notice', messageKey: 'errors.storage_full' }])
  })

  it('is no failure if it was cancelled', async () => {
    const { chat, said, fail } = await copyVideo(await phones.take(coach))
    const message = newest(chat)?.message
    if (message) await chat.perform('cancelSending', message)
    fail()
    // Gives a late failure time to show itself. The state is right immediately after cancelling,
    // so checking without a pause would prove little.
    await new Promise((resolve) => setTimeout(resolve, 100))
    expect([chat.state.messages, said]).toEqual([[], []])
  })
})

describe('a voice message', () => {
  // Its length of 2 comes back below as the `duration` of the sent message and as the `seconds` of
  // an interrupted recording.
  const voice = recordedVoice(2)

  /** A recorder that starts when the test calls `start`, and whose microphone is disconnected by `unplug`. */
  function recorderOf(phone: MediaPhone, permission: MicrophonePermission = 'granted', hasMicrophone = true) {
    const log: string[] = []
    // Both stay without effect until the recorder's own `start` has run and put the real resolvers
    // in place. A test that calls `start` too early releases nothing, so the tests first let a
    // timer turn pass after `startRecording`.
    let start = () => {}
    let unplug = () => {}
    phone.services.set(VoiceRecorder, {
      permission: async () => permission,
      prepare: async () => {},
      requestPermission: async () => {
        // Keeps the question to the user open for a moment, so a test can release the button while
        // it is still unanswered.
        await wait(50)
        // Browsers report a missing microphone with an exception of this name, so the fake does
        // the same.
        if (!hasMicrophone) throw new DOMException('', 'NotFoundError')
        return 'granted'
      },
      start: async (_, onEncoded) => {
        await new Promise<void>((resolve) => {
          start = resolve
        })
        log.push('started')
        onEncoded?.(voice)
        return {
          ended: new Promise((resolve) => {
            unplug = resolve
          }),
          // The end of the recording arrives a moment later.
          finish: () => new Promise((resolve) => setTimeout(resolve, 0, voice.slice())),
          cancel: async () => {
            log.push('cancelled')
          },
        }
      },
    })
    // Wrapped in functions because each recording assigns new resolvers. Returning the variables
    // themselves would hand out the empty functions from the beginning.
    return { log, start: () => start(), unplug: () => unplug() }
  }

  it('is recorded and sent, but not if the user cancels it or releases the button too early', async () => {
    const phone = await phones.take(coach)
    const { log, start } = recorderOf(phone)
    const { chat, said } = await open(phone, friend)
    const record = async () => {
      chat.startRecording()
      await new Promise((resolve) => setTimeout(resolve))
    }
    await record()
    // The button is released while the recorder is still starting. Once it has started, the
    // recording must be cancelled and not sent, as the log shows.
    chat.sendRecording()
    start()
    await expect.poll(() => log).toEqual(['started', 'cancelled'])
    await record()
    start()
    await expect.poll(() => chat.state.isRecording).toBe(true)
    chat.cancelRecording()
    await expect.poll(() => log).toEqual(['started', 'cancelled', 'started', 'cancelled'])
    expect(chat.state).toMatchObject({ isRecording: false, messages: [] })
    expect(await phone.files.list('users/files/voice')).toEqual([])

    await record()
    start()
    await expect.poll(() => chat.state.isRecording).toBe(true)
    chat.sendRecording()
    await expect
      .poll(() => newest(chat)?.message)
      .toMatchObject({ status: 'sentSuccess', media: { duration: 2 } })
    // Leaves out the two effects that came before this send, so the comparison covers what sending
    // the third recording has announced.
    expect(said.slice(2)).toEqual([{ name: 'sendFeedback', messageKey: 'chat.request_sent' }])
  })

  /** Records a voice message that cannot be stored yet: the disk has no room for its file or for the message. */
  async function recordOnFullDevice(what: string) {
    // Fakes just the timeouts and lets them advance with real time, so polls and short waits go on
    // working while `makeRoom` can skip a long pause.
    vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] })
    const phone = await phones.take(coach)
    const { start } = recorderOf(phone)
    const { chat, said } = await open(phone, friend)
    chat.startRecording()
    await new Promise((resolve) => setTimeout(resolve))
    start()
    await expect.poll(() => chat.state.isRecording).toBe(true)
    const full = new PrivateFileError('no_space', 'full')
    // Each spy fails once, so the next attempt finds room. `file` stops the recording while its
    // bytes are written, `message` when the message is added to the repository.
    if (what === 'file') vi.spyOn(phone.files, 'writeAt').mockRejectedValueOnce(full)
    else vi.spyOn(phone.services.get(PrivateMessageRepository), 'add').mockRejectedValueOnce(full)
    chat.sendRecording()
    await expect.poll(() => said.at(-1)).toEqual({ name: 'notice', messageKey: 'chat.recording_waits' })
    return { phone, chat }
  }

  async function makeRoom() {
    // Jumps ten seconds ahead, so that a postponed attempt comes due without a real wait. The
    // asynchronous variant lets promises settle between the timers.
    await vi.advanceTimersByTimeAsync(10_000)
    vi.useRealTimers()
  }

  it.each(['file', 'message'])('is kept until the disk has room for its %s, and then sent', async (what) => {
    const { phone, chat } = await recordOnFullDevice(what)
    chat.close()
    await makeRoom()
    const again = await open(phone, friend)
    await expect.poll(() => newest(again.chat)?.message.status).toBe('sentSuccess')
  })

  it.each(['file', 'message'])('is cleared with its chat if it waits for room for its %s', async (what) => {
    const { phone, chat } = await recordOnFullDevice(what)
    await chat.clearHistory(true)
    // Gives the postponed attempt its chance after the clearing. If the recording were still
    // waiting, it would now come back as a message in one of the two chats.
    await makeRoom()
    phone.end()
    const restarted = await open(await phones.take(coach, phone.device), friend)
    expect([chat, restarted.chat].flatMap(({ state }) => state.messages)).toEqual([])
  })

  it('is cleared together with its chat while it waits for room, even if the application ends right then', async () => {
    const { phone, chat } = await recordOnFullDevice('message')
    const mutations = phone.services.get(ChatMutationRepository)
    const cleared = new Interruption(1, 'killed').watch(mutations, 'clearChat')
    // The race goes on as soon as the application is killed, because the interrupted clearing may
    // never settle. `end` then confirms that the chosen point was really reached.
    await Promise.race([chat.clearHistory(true), cleared.isKilled])
    expect(cleared.end()).toBe(true)
    phone.end()
    // Drops the timers of the application that has ended.
    vi.useRealTimers()
    const restarted = await open(await phones.take(coach, phone.device), friend)
    // Nothing may remain after the restart: neither the voice file, nor the note under
    // `recording_`, nor a message in the chat.
    await expect.poll(() => phone.files.list(folderOf(coach, 'voice'))).toEqual([])
    expect(phone.device.preferences.keys('recording_')).toEqual([])
    expect(restarted.chat.state.messages).toEqual([])
  })

  it('is kept while it waits for room, if its chat could not be cleared', async () => {
    const { phone, chat } = await recordOnFullDevice('message')
    // Clearing fails once here, so the waiting recording must not be dropped with it. After room
    // is made it goes out from the same chat.
    vi.spyOn(phone.services.get(ChatMutationRepository), 'clearChat').mockRejectedValueOnce(new Error('full'))
    await chat.clearHistory(true)
    await makeRoom()
    await expect.poll(() => newest(chat)?.message.status).toBe('sentSuccess')
  })

  it('is sent exactly once, wherever the application ends after the user has released the button', async () => {
    let phone = await phones.take(coach)
    // Begins with point 1: at point 0, the application has not noted the recording yet, and loses it.
    for (let point = 1, isThere = true; isThere; point++) {
      // Each round runs on the device of the round before, so the messages add up. In round 3
      // there are two from earlier rounds and one new one, which makes 3, the value of `point`. A
      // lost recording would give fewer, one sent twice would give more.
      const { files, device, services } = phone
      const { start } = recorderOf(phone)
      const { chat } = await open(phone, friend)
      chat.startRecording()
      await new Promise((resolve) => setTimeout(resolve))
      start()
      // Waits until part of the recording lies in the voice folder as a temporary file, so that
      // the application ends with something to recover.
      const recorded = async () => (await files.list(folderOf(coach, 'voice'))).join()
      await expect.poll(recorded).toContain('.temp')
      const interruption = new Interruption(point, 'killed')
        .watch(device.preferences, 'set')
        .watch(files, 'writeAt')
        .watch(services.get(PrivateMessageRepository), 'add')
        .watch(services.get(MessageFileTransfers), 'start')
        .watch(device.preferences, 'remove')
      // As long as `end` reports that the point was reached, another round follows with the next
      // one. The first round whose point lies beyond the watched calls runs through undisturbed,
      // is still checked, and ends the loop.
      await Promise.race([chat.sendRecording(), interruption.isKilled])
      isThere = interruption.end()
      chat.close()
      phone.end()

      phone = await phones.take(coach, device)
      // The note disappears when the restarted application has dealt with the recording. Counting
      // the messages before that could miss one that is still being recovered.
      await expect.poll(() => device.preferences.keys('recording_')).toEqual([])
      const conversation = { accountId: coach.id, peerId: friend.id }
      const messages = await phone.services.get(PrivateMessageRepository).getMessages(conversation)
      expect(messages.filter(({ type }) => type === 'voice')).toHaveLength(point)
    }
  })

  it('can still be sent after the microphone was disconnected', async () => {
    const phone = await phones.take(coach)
    const { start, unplug } = recorderOf(phone)
    const { chat, said } = await open(phone, friend)
    chat.startRecording()
    await new Promise((resolve) => setTimeout(resolve))
    start()
    await expect.poll(() => chat.state.isRecording).toBe(true)
    // Ends the recording from the microphone's side. The user is told how much was recorded, here
    // 2 seconds with a tolerance of 0.05, and can still send it.
    unplug()
    await expect
      .poll(() => said.at(-1))
      .toEqual({ name: 'recordingInterrupted', seconds: expect.closeTo(2, 1) })
    chat.sendRecording()
    await expect
      .poll(() => newest(chat)?.message)
      .toMatchObject({ status: 'sentSuccess', media: { duration: 2 } })
  })

  // Each row gives the case for the title, the permission at the start, whether a microphone
  // exists, and the reasons expected in order. A denied permission leads to a single effect, while
  // an undecided one first yields `asked` and then the outcome of the question.
  it.each([
    ['the user has denied the microphone', 'denied', true, ['deniedForGood']],
    ['the browser has to ask the user first', 'undecided', true, ['asked', 'justAllowed']],
    ['there is no microphone', 'undecided', false, ['asked', 'failed']],
  ] as const)('is not recorded if %s, and says so', async (_, permission, hasMicrophone, reasons) => {
    const phone = await phones.take(coach)
    recorderOf(phone, permission, hasMicrophone)
    const { chat, said } = await open(phone, friend)
    chat.startRecording()
    // To answer the browser's question, the user has to release the record button.
    await expect.poll(() => said).toHaveLength(1)
    // Releasing the button must add no effect of its own. With an undecided permission it happens
    // while the question is open, and the answer must still be reported without a recording
    // starting.
    chat.sendRecording()
    await expect.poll(() => said).toEqual(reasons.map((reason) => ({ name: 'recordingFailed', reason })))
    expect(chat.state.isRecording).toBe(false)
  })
})
