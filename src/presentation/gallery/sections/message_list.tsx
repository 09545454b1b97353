import { Box, Button, Stack } from '@mui/material'
import { NEVER } from 'rxjs'
import { SecureTimeService } from '@/application/abstractions/secure_time_service'
import { success } from '@/core/errors/result'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useOwned } from '@/platform/bloc/hooks'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { MessageList } from '@/presentation/features/private_message/message_list/message_list'
import { SampleChat } from '@/presentation/features/private_message/test/sample_chat'
import {
  longConversation,
  sampleConversation,
  sampleMessage,
} from '@/presentation/features/private_message/test/sample_conversation'
import { ObservedProfiles } from '@/presentation/features/profile/observation/observed_profiles'
import type { GallerySection } from '../section'

const services = new ServiceLocator()
services.set(SecureTimeService, { now: () => Date.now() })
services.set(AppLifecycle, new ManualLifecycle())
services.set(
  ObservedProfiles,
  new ObservedProfiles({ getLocal: async () => success(null), watchProfile: () => NEVER }),
)

function Chat({ create, height = 640 }: { create: () => SampleChat; height?: number }) {
  const chat = useOwned(create)
  const write = (isMine: boolean) => {
    const { messages } = chat.state
    const n = messages.length + 1
    const message = sampleMessage(n, isMine ? 'یک پیام تازه' : 'پاسخی تازه', { isMine, sentAt: Date.now() })
    chat.show({ messages: [message, ...messages] })
  }
  return (
    <ServicesContext value={services}>
      <Box sx={{ height, display: 'flex', flexDirection: 'column', ...ChatTheme.backgroundDecoration }}>
        <MessageList chat={chat} />
      </Box>
      <Stack direction="row">
        <Button onClick={() => write(true)}>Send</Button>
        <Button onClick={() => write(false)}>Receive</Button>
      </Stack>
    </ServicesContext>
  )
}

export const section: GallerySection = {
  title: 'Messages of a chat',
  examples: {
    'each kind': () => (
      <Chat height={1400} create={() => new SampleChat({ messages: sampleConversation() })} />
    ),
    'a long chat': () => <Chat create={() => new SampleChat({ messages: longConversation(10_000) })} />,
    empty: () => <Chat height={300} create={() => new SampleChat()} />,
    loading: () => <Chat height={400} create={() => new SampleChat({ status: 'loading' })} />,
  },
}
