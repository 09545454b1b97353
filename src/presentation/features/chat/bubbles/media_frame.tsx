import { useMediaQuery } from '@mui/material'
import type { ReactNode } from 'react'
import { frameOf } from '@/presentation/shared/media/picture_frame'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { MessageFooter } from './message_footer'

const room = { width: 300, height: 320 }
/** Matches a phone in landscape, by the height of the device: the on-screen keyboard changes that of the window. */
const lowScreen = '(max-device-height: 500px)'
const lowRoom = { width: 300, height: 200 }

interface MediaFrameProps {
  message: PrivateMessageViewModel
  size: { readonly width: number; readonly height: number }
  children: (fit: 'cover' | 'scale-down') => ReactNode
}

/** The frame of a picture or video. Its size comes from the message, so nothing moves when the file arrives. */
export function MediaFrame({ message, size, children }: MediaFrameProps) {
  const { width, height, fit } = frameOf(size, useMediaQuery(lowScreen) ? lowRoom : room)
  return (
    <div className="frame" style={{ width, aspectRatio: width / height }}>
      {children(fit)}
      <MessageFooter message={message} />
    </div>
  )
}
