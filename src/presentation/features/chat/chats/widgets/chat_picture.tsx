import BlockRounded from '@mui/icons-material/BlockRounded'
import CheckRounded from '@mui/icons-material/CheckRounded'
import NoAccountsRounded from '@mui/icons-material/NoAccountsRounded'
import { styled } from '@mui/material/styles'
import { withAlpha } from '@/core/theme/colors'
import { hidesPhoto, type UserState } from '@/domain/presence/user_state'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'

interface ChatPictureProps {
  peerId: string
  state: UserState | null
  /** Absent while nothing is being selected. */
  isSelected: boolean | undefined
}

/** The peer's avatar with a badge for online, blocked or deleted; during a selection, with a mark if it is selected. */
export function ChatPicture({ peerId, state, isSelected }: ChatPictureProps) {
  const isPhotoHidden = state !== null && hidesPhoto(state)
  const badge = state?.isDeleted ? 'deleted' : isPhotoHidden ? 'blocked' : state?.isOnline ? 'online' : null
  return (
    <Picture className="picture">
      <AvatarView userId={peerId} size={48} showPhoto={!isPhotoHidden} />
      {isSelected === undefined ? (
        badge && (
          <span className="badge" data-badge={badge}>
            {badge === 'deleted' && <NoAccountsRounded />}
            {badge === 'blocked' && <BlockRounded />}
          </span>
        )
      ) : (
        <span className="choice" data-chosen={isSelected}>
          <CheckRounded />
        </span>
      )}
    </Picture>
  )
}

const Picture = styled('span')(({ theme: { roles, extraColors } }) => ({
  position: 'relative',
  '& .badge': {
    position: 'absolute',
    right: 0,
    bottom: 0,
    display: 'grid',
    placeItems: 'center',
    width: 14,
    height: 14,
    border: `2px solid ${roles.surface}`,
    borderRadius: '50%',
    backgroundColor: extraColors.green,
    color: roles.onError,
    '& svg': { fontSize: 10 },
  },
  // Without a connection, it is unknown who is online.
  '[data-connected="false"] & [data-badge="online"]': { display: 'none' },
  '& [data-badge="deleted"]': { backgroundColor: roles.onSecondaryContainer },
  '& [data-badge="blocked"]': { backgroundColor: roles.error },
  '& .choice': {
    position: 'absolute',
    inset: 0,
    display: 'grid',
    placeItems: 'center',
    borderRadius: '50%',
    color: roles.onPrimary,
    transition: 'background-color 200ms',
    '& svg': { fontSize: 20, scale: 0, transition: 'scale 200ms' },
  },
  '& [data-chosen="true"]': { backgroundColor: withAlpha(roles.primary, 0.85), '& svg': { scale: 1 } },
}))
