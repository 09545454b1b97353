import { useMediaQuery } from '@mui/material'
import type { ReactNode } from 'react'
import { frameOf } from '@/presentation/shared/media/picture_frame'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { MessageFooter } from './message_footer'

const room = { width: 300, height: 320 }
/** Of a phone that lies on its side; the keyboard must not change it. */
const lowScreen = '(max-device-height: 500px)'
const lowRoom = { width: 300, height: 200 }

interface MediaFrameProps {
  message: PrivateMessageViewModel
  size: { readonly width: number; readonly height: number }
  children: (fit: 'cover' | 'scale-down') => ReactNode
}

/** The room of a picture or a video. The message tells its size, so that nothing moves when the file arrives. */
export function MediaFrame({ message, size, children }: MediaFrameProps) {
  const { width, height, fit } = frameOf(size, useMediaQuery(lowScreen) ? lowRoom : room)
  return (
    <div className="frame" style={{ width, aspectRatio: width / height }}>
      {children(fit)}
      <MessageFooter message={message} />
    </div>
  )
}
