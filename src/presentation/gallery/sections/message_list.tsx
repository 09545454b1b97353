/*
 * Shows the message list in five states: mixed messages, media, ten thousand messages, none, and
 * loading. Each example hands `Chat` a factory for its own sample chat, and the two buttons under
 * the list add messages to that chat's state, so the list can be watched as it takes in new ones.
 */
import { Box, Button, Stack } from '@mui/material'
import { ChatTheme } from '@/core/theme/chat_theme'
import { deviceTime } from '@/platform/calendar/device_time'
import { useOwned } from '@/platform/state_holders/hooks'
import { MessageList } from '@/presentation/features/chat/message_list/message_list'
import { SampleChat } from '@/presentation/features/chat/test/sample_chat'
import {
  filesOf,
  longConversation,
  sampleConversation,
  sampleMedia,
  sampleMessage,
} from '@/presentation/features/chat/test/sample_conversation'
import type { GallerySection } from '../section'

function Chat({ create, height = 640 }: { create: () => SampleChat; height?: number }) {
  const chat = useOwned(create)
  const write = (isMine: boolean) => {
    const { messages } = chat.state
    // One more than the current count, so the first message in the empty chat is number 1, and the
    // next one in the long chat is number 10001.
    const n = messages.length + 1
    const message = sampleMessage(n, isMine ? 'یک پیام تازه' : 'پاسخی تازه', {
      isMine,
      sentAt: deviceTime().getTime(),
    })
    // New messages go to the front, in a new array, so the order runs from newest to oldest.
    chat.show({ messages: [message, ...messages] })
  }
  return (
    <>
      <Box sx={{ height, display: 'flex', flexDirection: 'column', ...ChatTheme.backgroundDecoration }}>
        <MessageList chat={chat} />
      </Box>
      <Stack direction="row">
        <Button onClick={() => write(true)}>Send</Button>
        <Button onClick={() => write(false)}>Receive</Button>
      </Stack>
    </>
  )
}

function createMediaChat(): SampleChat {
  const { messages, files } = sampleMedia()
  const chat = new SampleChat({ messages })
  // The files come from the same call as the messages, so that they belong to each other.
  chat.files.add(files)
  return chat
}

function createLongChat(): SampleChat {
  const messages = longConversation(10_000)
  const chat = new SampleChat({ messages })
  chat.files.add(filesOf(messages))
  return chat
}

export const section: GallerySection = {
  title: 'Messages of a chat',
  examples: {
    'each kind': () => (
      <Chat height={1400} create={() => new SampleChat({ messages: sampleConversation() })} />
    ),
    media: () => <Chat height={2100} create={createMediaChat} />,
    'a long chat': () => <Chat create={createLongChat} />,
    empty: () => <Chat height={300} create={() => new SampleChat()} />,
    loading: () => <Chat height={400} create={() => new SampleChat({ status: 'loading' })} />,
  },
}
