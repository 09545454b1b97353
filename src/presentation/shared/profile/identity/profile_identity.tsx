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
  /** The account has gone, whatever the stored profile says. */
  isDeleted?: boolean
  /** A second line with the name in the workspace of the screen, or the full name, where that is another one. */
  showWorkspace?: boolean
  /** Known already: nobody has to look it up. */
  workspaceName?: string
  showPhoto?: boolean
  avatarSize: number
  avatarRadius?: string
  nameVariant?: TypographyProps['variant']
  isNameBold?: boolean
  isCentred?: boolean
  /** Stands below the names. */
  subtitle?: ReactNode
  /** Puts picture and names where they belong. Answers one element. */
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

/** Somebody new is fetched as soon as they are on screen: their name mostly comes in a moment. */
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
  /** Of what stands there meanwhile. */
  width: number
  children: ReactNode
}

/** Of the room that was kept for a second name: above and below the first, so that it stands in the middle. */
const HalfLine = () => <Typography component="div" variant="bodySmall" sx={{ height: '0.5lh' }} />

/** Takes its room also while it waits for its text, so that nothing moves when that comes. */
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
