import { beforeEach, expect, it, vi } from 'vitest'
import { GetDecryptedLastMessagePreviewUseCase } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import { FileAccessTokenResolver } from '@/application/media/file_transfer/file_access_token_resolver'
import { runningServices } from '@/composition/test/running_services'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import { AccountContext } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { IncomingMessageRepository } from '@/domain/chat/messages/incoming_message_repository'
import { type PayloadMessage, parsePayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import { messageId } from '@/domain/test/sample_ids'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { TestClient } from '../../../local_services/test_client'

const running = runningServices()
let services: ServiceLocator

beforeEach(async () => {
  vi.stubGlobal('Worker', () => inlineWorker([]))
  ;({ services } = await signedInPhone(running, coach))
})

const sealedByFriend = (text: string) =>
  parsePayload(running.services.residents.letters.write({ residentId: friend.id, peerId: coach.id }, text))

async function receive(senderId: string, payload: PayloadMessage) {
  const message = createPrivateMessage({
    userAccountId: coach.id,
    messageId: messageId(1),
    senderId,
    receiverId: coach.id,
    type: 'text',
    payload,
    sentAt: 1,
    status: 'sentSuccess',
  })
  const [stored] = await services.get(IncomingMessageRepository).persistIncoming(coach.id, [message])
  const [chat] = await services.get(ChatRepository).getChatsPageForUser(coach.id)
  return { localId: stored?.message.id, preview: chat?.lastMessage ?? '' }
}

it('stores the last message of a chat encrypted, and decrypts it for the list', async () => {
  const { preview } = await receive(friend.id, sealedByFriend(' see you '))
  expect(preview).not.toContain('see you')
  const previews = [
    chatPreviewMarkers.resolving,
    preview.replace('"type":"text"', '"type":"voice"'),
    preview,
    preview.replace(/"value":"..../, '"value":"AAAA'),
  ]
  const chats = previews.map((lastMessage) => ({ userAccountId: coach.id, peerId: friend.id, lastMessage }))
  expect(await services.get(GetDecryptedLastMessagePreviewUseCase).call(chats)).toMatchObject([
    null,
    { type: 'voice', isMine: false, text: '', status: 'success' },
    { type: 'text', isMine: false, text: 'see you', status: 'success' },
    { type: 'text', isMine: false, text: '', status: expect.not.stringMatching('success') },
  ])
})

it('gets access to the file of a message only if the message is on this device', async () => {
  const sender = new TestClient(running)
  await sender.verify(athlete.mobile)
  const upload = {
    fileName: 'a.jpg',
    mimeType: 'image/jpeg',
    fileSize: 5,
    isPublic: false,
    ttlSeconds: null,
    extraMetadataJson: '{}',
  }
  const { body } = await sender.request('POST', '/file/api/Files/InitiateUpload', upload)
  const { localId } = await receive(athlete.id, sealedByFriend('a picture'))
  const tokenOf = (id: string, accessAttachmentId?: string) => {
    const file: FileOperationMetadata = {
      accountId: coach.id,
      ownerId: athlete.id,
      requestSource: 'privateMessageFile',
      id,
      accessAttachmentId,
      fileId: String(body.fileId),
      uploadSessionId: null,
      fileType: 'image',
      encryptionType: 'none',
      requiresAccessToken: true,
    }
    return AccountContext.run(coach.id, () => services.get(FileAccessTokenResolver).resolve(file))
  }
  expect(await tokenOf(String(localId))).toEqual(success(expect.any(String)))
  expect(await tokenOf(`${localId}:thumbnail`, String(localId))).toEqual(success(expect.any(String)))
  expect(await tokenOf('999')).toMatchObject({ ok: false })
})
