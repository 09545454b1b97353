import { Box, Typography, type TypographyProps } from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { AvatarView } from '../avatar/avatar_view'
import { useProfile } from '../observation/use_profile'
import { useWorkspaceName, VisibleProfileView } from '../refresh/profile_refresh_scope'

interface ProfileIdentityProps {
  userId: string
  /** The account is known to be deleted, even if the stored profile does not say so. */
  isDeleted?: boolean
  /** Adds a second line: the user's name in the screen's workspace or the full name, unless it equals the first. */
  showWorkspace?: boolean
  /** The name for the second line, if the caller knows it. Then nobody has to look it up. */
  workspaceName?: string
  showPhoto?: boolean
  avatarSize: number
  avatarRadius?: string
  nameVariant?: TypographyProps['variant']
  isNameBold?: boolean
  isCentred?: boolean
  /** Shown below the names. */
  subtitle?: ReactNode
  /** Arranges picture and names. Has to return a single element. */
  children: (avatar: ReactNode, names: ReactNode) => ReactNode
}

/** Who a user is, for rows, cards and headings: the picture, the name, and the name in the workspace. */
export function ProfileIdentity({
  userId,
  isDeleted: isKnownDeleted = false,
  showWorkspace = false,
  workspaceName,
  showPhoto = true,
  avatarSize,
  avatarRadius,
  nameVariant = 'titleSmall',
  isNameBold = true,
  isCentred = false,
  subtitle,
  children,
}: ProfileIdentityProps) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(userId)
  const scoped = useWorkspaceName(userId)
  const isDeleted = isKnownDeleted || profile?.isDeleted === true
  const name = isDeleted ? translate.get('label.account_deleted') : profile?.name.trim() || '—'
  const fullName = (workspaceName ?? (scoped ? scoped.name : profile?.securityFullName))?.trim()
  const second = fullName === name ? undefined : fullName
  const isExpected = useIsExpected(profile === null)
  const isWaiting =
    !isDeleted &&
    (isLoading || isExpected || (showWorkspace && workspaceName === undefined && scoped?.isLoading === true))
  const line = { isWaiting, isCentred }
  const hasSecond = showWorkspace && !isDeleted
  const isAlone = hasSecond && !isWaiting && !second
  return (
    <VisibleProfileView userId={userId} showWorkspaceName={showWorkspace && workspaceName === undefined}>
      {children(
        <AvatarView
          userId={userId}
          size={avatarSize}
          showPhoto={showPhoto && !isDeleted}
          borderRadius={avatarRadius}
        />,
        <Box sx={{ minWidth: 0 }}>
          {isAlone && <HalfLine />}
          <IdentityLine {...line} variant={nameVariant} isBold={isNameBold} width={120}>
            {name}
          </IdentityLine>
          {hasSecond && !isAlone && (
            <IdentityLine {...line} variant="bodySmall" width={90}>
              {second && `(${second})`}
            </IdentityLine>
          )}
          {subtitle}
          {isAlone && <HalfLine />}
        </Box>,
      )}
    </VisibleProfileView>
  )
}

/** In milliseconds. */
const longestWait = 3000

/** Whether a missing profile may still come: it is fetched once the user is on screen, mostly within a moment. */
function useIsExpected(isMissing: boolean): boolean {
  const [isOverdue, setIsOverdue] = useState(false)
  useEffect(() => {
    if (!isMissing) return
    const waiting = setTimeout(() => setIsOverdue(true), longestWait)
    return () => clearTimeout(waiting)
  }, [isMissing])
  return isMissing && !isOverdue
}

interface IdentityLineProps {
  variant: TypographyProps['variant']
  isBold?: boolean
  isWaiting: boolean
  isCentred: boolean
  /** The width of the placeholder that is shown while the text loads. */
  width: number
  children: ReactNode
}

/** Half of the space for a second name. If there is none, one half above and one below keep the first name centred. */
const HalfLine = () => <Typography component="div" variant="bodySmall" sx={{ height: '0.5lh' }} />

/** Has the same height while its text is loading, so that nothing moves when the text comes. */
function IdentityLine({ variant, isBold = false, isWaiting, isCentred, width, children }: IdentityLineProps) {
  return (
    <WrittenText
      component="div"
      variant={variant}
      noWrap
      sx={{
        display: isWaiting ? 'flex' : 'block',
        alignItems: 'center',
        justifyContent: isCentred ? 'center' : 'start',
        height: '1lh',
        textAlign: isCentred ? 'center' : 'left',
        fontWeight: isBold ? 700 : 400,
      }}
    >
      {isWaiting ? (
        <AppShimmer>
          <AppShimmerPlaceholder width={width} height={10} radius={10} />
        </AppShimmer>
      ) : (
        children
      )}
    </WrittenText>
  )
}
