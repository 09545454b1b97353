import { afterEach, beforeEach, expect, vi } from 'vitest'
import { createPrivateMessageCubit } from '@/composition/chat/private_message_holders'
import { argon2idJob } from '@/infrastructure/keys/crypto/argon2id_job'
import { openEnvelopesJob } from '@/infrastructure/keys/crypto/open_envelopes_job'
import { inlineWorker } from '@/platform/workers/inline_worker'
import type { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'
import type { PrivateMessageEffect } from '@/presentation/features/chat/private_message_state'
import type { ConnectedPhone } from './connected_phones'

interface Person {
  readonly id: string
}

interface OpenOptions {
  /** How many of the newest messages are visible at once. */
  room?: number
  isAtNewest?: boolean
}

/** Opens chats, and closes them after each test of the file. Has to be called after `connectedPhones`. */
export function openedChats() {
  const chats: PrivateMessageCubit[] = []

  beforeEach(() => {
    vi.stubGlobal('Worker', function openInline() {
      return inlineWorker([argon2idJob, openEnvelopesJob])
    })
  })

  afterEach(() => {
    for (const chat of chats.splice(0)) chat.close()
  })

  /**
   * Opens a chat. `said` collects its effects except `fieldWanted`, and `newest` the text of the last message after
   * each change.
   */
  async function open(
    { get }: ConnectedPhone,
    me: Person,
    peer: Person,
    { room = Number.POSITIVE_INFINITY, isAtNewest }: OpenOptions = {},
  ) {
    const chat = createPrivateMessageCubit(get, { accountId: me.id, peerId: peer.id }, isAtNewest)
    chats.push(chat)
    const said: PrivateMessageEffect[] = []
    const newest: (string | undefined)[] = []
    chat.effects.subscribe((effect) => effect.name === 'fieldWanted' || said.push(effect))
    chat.stream.subscribe(({ status, messages }) => {
      if (status !== 'success') return
      newest.push(messages[0]?.payload.content)
      chat.observeVisible([messages.slice(0, room)])
    })
    await expect.poll(() => chat.state.status).toBe('success')
    return { chat, said, newest }
  }

  return { open, texts, find }
}

const texts = ({ state }: PrivateMessageCubit) => state.messages.map(({ payload }) => payload.content)

function find({ state }: PrivateMessageCubit, text: string) {
  const message = state.messages.find(({ payload }) => payload.content === text)
  if (!message) throw new Error(`No "${text}" among: ${state.messages.map(({ payload }) => payload.content)}`)
  return message
}
