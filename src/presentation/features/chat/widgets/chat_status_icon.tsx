import AccessTimeRounded from '@mui/icons-material/AccessTimeRounded'
import DoneAllRounded from '@mui/icons-material/DoneAllRounded'
import DoneRounded from '@mui/icons-material/DoneRounded'
import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import type { ChatViewModel } from '../models/chat_view_model'

const size = { fontSize: 16 }

/** How far the account's own last message has come; nothing for one of the peer's. */
export function ChatStatusIcon({ chat: { lastMessageStatus: status, preview } }: { chat: ChatViewModel }) {
  if (status === 'sending') return <AccessTimeRounded color="inherit" sx={size} />
  if (status === 'failed') return <ErrorOutlineRounded color="error" sx={size} />
  if (!preview?.isMine) return null
  if (status === 'sentSuccess') return <DoneRounded color="inherit" sx={size} />
  if (status === 'seen')
    return <DoneAllRounded sx={({ extraColors }) => ({ ...size, color: extraColors.lightBlue })} />
  return null
}
