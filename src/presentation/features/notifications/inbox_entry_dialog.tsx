import { Box, Button, DialogActions, DialogContent, DialogTitle } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { contentOf, type InboxEntry, senderOf } from '@/domain/notifications/notification_inbox'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { NotificationIdentity } from './notification_identity'
import { NotificationWords } from './notification_words'

interface InboxEntryDialogProps {
  entry: InboxEntry
  /** Whether the notification has a page that can be opened. */
  canOpen: boolean
}

/** Shows the whole text of a notification. */
export function InboxEntryDialog({ entry, canOpen }: InboxEntryDialogProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  const { title, body, language } = contentOf(entry).resolve(translate)
  return (
    <>
      <DialogTitle component="div">
        <ProfileRefreshScope>
          <NotificationIdentity senderId={senderOf(entry)}>
            {(avatar, name) => (
              <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
                {avatar}
                <Box sx={{ flex: 1, minWidth: 0, display: 'grid', gap: '4px' }}>
                  {name}
                  <NotificationWords language={language} component="h2" variant="titleMedium">
                    {title}
                  </NotificationWords>
                </Box>
              </Box>
            )}
          </NotificationIdentity>
        </ProfileRefreshScope>
      </DialogTitle>
      <DialogContent>
        <NotificationWords
          language={language}
          variant="bodyMedium"
          sx={{ whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}
        >
          {body}
        </NotificationWords>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>{translate.get('label.close')}</Button>
        {canOpen && (
          <Button variant="filled" onClick={() => close(true)}>
            {translate.get('notifications.open')}
          </Button>
        )}
      </DialogActions>
    </>
  )
}

/** Returns true if the user wants to open the notification's page. */
InboxEntryDialog.show = async (navigator: AppNavigator, props: InboxEntryDialogProps): Promise<boolean> =>
  (await navigator.push<boolean>(() => <InboxEntryDialog {...props} />, { kind: 'dialog' })) === true
