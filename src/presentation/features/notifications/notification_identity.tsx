import NotificationsActiveOutlined from '@mui/icons-material/NotificationsActiveOutlined'
import { Avatar, Typography, type TypographyProps } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'

interface NotificationIdentityProps {
  /** Null if the application itself has sent the notification. */
  senderId: string | null
  nameVariant?: TypographyProps['variant']
  isBold?: boolean
  /** Places the avatar and the name. Has to return a single element. */
  children: (avatar: ReactNode, name: ReactNode) => ReactNode
}

const size = 40

/** Shows who has sent a notification: a user, or the application itself. */
export function NotificationIdentity({
  senderId,
  nameVariant = 'titleSmall',
  isBold = true,
  children,
}: NotificationIdentityProps) {
  const translate = useTranslate()
  if (senderId) {
    return (
      <ProfileIdentity userId={senderId} avatarSize={size} nameVariant={nameVariant} isNameBold={isBold}>
        {children}
      </ProfileIdentity>
    )
  }
  const brand = translate.get('brand.name')
  return children(
    <Avatar
      alt={brand}
      src="/icons/icon-192.png"
      sx={({ roles }) => ({
        width: size,
        height: size,
        backgroundColor: roles.primaryContainer,
        color: roles.onPrimaryContainer,
      })}
    >
      <NotificationsActiveOutlined titleAccess={brand} />
    </Avatar>,
    <Typography component="div" variant={nameVariant} noWrap sx={{ fontWeight: isBold ? 700 : 400 }}>
      {brand}
    </Typography>,
  )
}
