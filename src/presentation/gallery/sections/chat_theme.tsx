import { Box, Stack } from '@mui/material'
import { ChatTheme } from '@/core/theme/chat_theme'
import type { GallerySection } from '../section'

function Bubble({ isSent }: { isSent: boolean }) {
  const quote = ChatTheme.replyPreview(isSent)
  return (
    <Box
      dir="auto"
      sx={{ p: 1.5, ...(isSent ? ChatTheme.sentBubbleDecoration : ChatTheme.receivedBubbleDecoration) }}
    >
      <Box sx={{ p: 1, mb: 1, borderRadius: 2, backgroundColor: quote.backgroundColor }}>
        <Box sx={quote.titleTextStyle}>سارا احمدی</Box>
        <Box sx={quote.subtitleTextStyle}>فردا ساعت هفت تمرین داریم؟</Box>
      </Box>
      <Box sx={isSent ? ChatTheme.sentMessageTextStyle : ChatTheme.receivedMessageTextStyle}>
        بله، تمرین پا. See you at the gym!
      </Box>
      <Box sx={isSent ? ChatTheme.timeRightTextStyle : ChatTheme.timeLeftTextStyle}>۱۲:۴۵</Box>
    </Box>
  )
}

export const section: GallerySection = {
  title: 'Chat theme',
  examples: {
    bubbles: () => (
      <Stack dir="ltr" spacing={2} sx={{ p: 2, height: 600, ...ChatTheme.backgroundDecoration }}>
        <Box sx={{ alignSelf: 'start' }}>
          <Bubble isSent={false} />
        </Box>
        <Box sx={{ alignSelf: 'end' }}>
          <Bubble isSent />
        </Box>
        <Box
          sx={{
            alignSelf: 'center',
            p: 1,
            color: ChatTheme.widgetIconColor,
            ...ChatTheme.unreadCountDecoration,
          }}
        >
          ۱۲ New
        </Box>
      </Stack>
    ),
  },
}
