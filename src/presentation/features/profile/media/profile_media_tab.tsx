import ImageOutlined from '@mui/icons-material/ImageOutlined'
import MicNoneRounded from '@mui/icons-material/MicNoneRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import VideoLibraryOutlined from '@mui/icons-material/VideoLibraryOutlined'
import { Box, CircularProgress, Typography } from '@mui/material'
import type { RefObject } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { MediaMessageType } from '@/domain/media/media_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { MediaRows } from './media_rows'
import { MediaSkeleton } from './media_skeleton'
import type { ProfileMediaCubit } from './profile_media_cubit'

interface ProfileMediaTabProps {
  type: MediaMessageType
  cubit: ProfileMediaCubit
  scroller: RefObject<HTMLElement | null>
}

/** The messages of one type, the newest first. */
export function ProfileMediaTab({ type, cubit, scroller }: ProfileMediaTabProps) {
  const { status, messages } = useCubitState(cubit, ({ tabs }) => tabs[type])
  const retry = (
    <RetryButton variant="filled" startIcon={<RefreshRounded />} onRetry={() => cubit.load(type)} />
  )
  if (messages.length === 0) {
    if (status === 'failed') return <Box sx={noticeStyle}>{retry}</Box>
    return status === 'loaded' ? <NoMedia type={type} /> : <MediaSkeleton type={type} />
  }
  return (
    <>
      <MediaRows type={type} messages={messages} cubit={cubit} scroller={scroller} />
      {status !== 'loaded' && (
        <Box sx={noticeStyle}>{status === 'failed' ? retry : <CircularProgress size={24} />}</Box>
      )}
    </>
  )
}

const icons = { image: ImageOutlined, video: VideoLibraryOutlined, voice: MicNoneRounded }

function NoMedia({ type }: { type: MediaMessageType }) {
  const translate = useTranslate()
  const Icon = icons[type]
  return (
    <Box sx={noticeStyle}>
      <Icon sx={({ roles }) => ({ fontSize: 42, color: roles.outline })} />
      <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
        {translate.get('label.no_media')}
      </Typography>
    </Box>
  )
}

/** The notice is at the top of the tab, because the tab's middle is below the screen at first. */
const noticeStyle = { display: 'grid', justifyItems: 'center', gap: '8px', padding: '24px' } as const
