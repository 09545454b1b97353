import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { styled } from '@mui/material/styles'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { selectedDuration } from '@/domain/media/media_message'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { MessagePicture } from '@/presentation/shared/messages/message_picture'
import { ProfileGallery } from './profile_gallery'
import type { ProfileMediaCubit } from './profile_media_cubit'
import { ProfileVideoPage } from './profile_video_page'
import { useMessageMedia } from './use_message_media'

interface PictureTileProps {
  message: PrivateMessage
  cubit: ProfileMediaCubit
}

/** A picture or a video, which a tap opens. */
export function PictureTile({ message, cubit }: PictureTileProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const media = useMessageMedia(cubit, message)
  return (
    <Tile>
      <MessagePicture {...media}>
        {(file) =>
          file.media.type === 'video' ? (
            <button
              type="button"
              aria-label={translate.get('media.video.play')}
              onClick={() =>
                navigator.push(() => <ProfileVideoPage cubit={cubit} message={message} file={file} />)
              }
            >
              <PlayArrowRounded />
              <span className="length">
                {toClockString(selectedDuration(file.media), translate.language)}
              </span>
            </button>
          ) : (
            <button
              type="button"
              aria-label={translate.get('label.image')}
              onClick={() => navigator.push(() => <ProfileGallery cubit={cubit} initial={message} />)}
            />
          )
        }
      </MessagePicture>
    </Tile>
  )
}

const Tile = styled('div')(({ theme }) => ({
  position: 'relative',
  aspectRatio: 1,
  overflow: 'hidden',
  borderRadius: 8,
  contain: 'strict',
  '& > button:not([class])': {
    position: 'absolute',
    inset: 0,
    display: 'grid',
    placeItems: 'center',
    padding: 0,
    border: 0,
    cursor: 'pointer',
    color: white(1),
    backgroundColor: 'transparent',
    '& svg': { fontSize: 32, padding: 4, borderRadius: '50%', backgroundColor: black(0.45) },
    '&:focus-visible': { outline: `3px solid ${theme.roles.primary}`, outlineOffset: -3 },
  },
  '& .length': {
    ...theme.typography.labelSmall,
    position: 'absolute',
    right: 4,
    bottom: 4,
    padding: '0 6px',
    borderRadius: 8,
    color: white(1),
    backgroundColor: black(0.45),
  },
}))
