import { Box } from '@mui/material'
import type { SxProps, Theme } from '@mui/material/styles'
import type { NotificationArrival } from '@/application/notifications/notification_arrivals'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { OtherAccount } from '@/presentation/shared/account/use_account_id'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { NotificationIdentity } from './notification_identity'
import { NotificationWords } from './notification_words'

/** The content of the banner for a notification that arrives while the user is in the application. */
export function NotificationBanner({ accountId, notification }: NotificationArrival) {
  const translate = useTranslate()
  const { title, body, language } = notification.content.resolve(translate)
  return (
    <OtherAccount value={accountId}>
      <ProfileRefreshScope>
        <NotificationIdentity senderId={notification.userSenderId}>
          {(avatar, name) => (
            <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', flex: 1, minWidth: 0 }}>
              {avatar}
              <Box sx={{ flex: 1, minWidth: 0, display: 'grid', gap: '4px' }}>
                {name}
                {notification.categoryType !== 'chat' && (
                  <NotificationWords language={language} component="div" variant="labelLarge" sx={atMost(2)}>
                    {title}
                  </NotificationWords>
                )}
                <NotificationWords language={language} component="div" variant="bodyMedium" sx={atMost(3)}>
                  {body}
                </NotificationWords>
              </Box>
            </Box>
          )}
        </NotificationIdentity>
      </ProfileRefreshScope>
    </OtherAccount>
  )
}

const atMost = (lines: number): SxProps<Theme> => ({
  ...atMostLines(lines),
  overflowWrap: 'anywhere',
  color: 'inherit',
})
