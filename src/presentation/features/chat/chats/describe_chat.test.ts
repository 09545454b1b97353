import { expect, it } from 'vitest'
import type { LastMessagePreview } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import { Translate } from '@/core/texts/translate'
import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { describeLastMessage, describeLastTime } from './describe_chat'

const translate = new Translate('en')

it.each([
  [new Date(2024, 4, 20, 0, 5), '00:05'],
  [new Date(2024, 4, 20, 23), '23:00'],
  [new Date(2024, 4, 19, 23, 59), 'Yesterday'],
  [new Date(2024, 4, 18, 23, 59), '2 days ago'],
  [new Date(2024, 4, 14), '6 days ago'],
  [new Date(2024, 4, 13, 23, 59), '2024/05/13'],
])('shows the time %o as %s', (sent, text) => {
  expect(describeLastTime(sent.getTime(), new Date(2024, 4, 20).getTime(), translate)).toBe(text)
})

it.each<[lastMessage: string, preview: Partial<LastMessagePreview> | null, text: string]>([
  ['{sealed}', null, ''],
  ['{sealed}', { text: 'see you' }, 'see you'],
  ['{sealed}', { text: '', status: 'failed' }, 'Message'],
  ['{sealed}', { text: '', status: 'keyMismatch' }, 'This message couldn’t be decrypted.'],
  ['{sealed}', { type: 'voice' }, '🎵 Voice'],
  [chatPreviewMarkers.timed, { text: 'the message before' }, '🔥 Timed message'],
  ['', { text: 'the message before' }, 'Message'],
])('describes the last message "%s" with the preview %o as "%s"', (lastMessage, preview, text) => {
  const opened = preview && {
    type: 'text' as const,
    isMine: false,
    text: '',
    status: 'success' as const,
    ...preview,
  }
  expect(
    describeLastMessage({ ...emptyChat('me', 'sara'), row: 1, lastMessage, preview: opened }, translate),
  ).toBe(text)
})
