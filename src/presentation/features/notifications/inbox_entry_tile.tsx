import { Box, ListItemButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { contentOf, type InboxEntry, senderOf } from '@/domain/notifications/notification_inbox'
import { NotificationIdentity } from './notification_identity'
import { NotificationWords } from './notification_words'

interface InboxEntryTileProps {
  entry: InboxEntry
  onTap: () => void
}

export function InboxEntryTile({ entry, onTap }: InboxEntryTileProps) {
  const translate = useTranslate()
  const { isRead } = entry
  const { title, body, language } = contentOf(entry).resolve(translate)
  return (
    <NotificationIdentity senderId={senderOf(entry)} isBold={!isRead}>
      {(avatar, name) => (
        <ListItemButton
          component="button"
          onClick={onTap}
          sx={({ roles }) => ({
            width: '100%',
            alignItems: 'start',
            gap: '12px',
            padding: '12px',
            borderRadius: '16px',
            backgroundColor: isRead ? 'transparent' : roles.surfaceContainer,
          })}
        >
          {avatar}
          <Box component="span" sx={{ flex: 1, minWidth: 0, display: 'grid', gap: '2px' }}>
            {name}
            <NotificationWords language={language} component="span" variant="bodyMedium">
              {title}
            </NotificationWords>
            <NotificationWords
              language={language}
              component="span"
              variant="bodySmall"
              sx={({ roles }) => ({
                ...atMostLines(3),
                overflowWrap: 'anywhere',
                color: roles.onSurfaceVariant,
              })}
            >
              {body}
            </NotificationWords>
          </Box>
          {!isRead && (
            <Box
              component="span"
              sx={({ roles }) => ({
                flexShrink: 0,
                width: 8,
                height: 8,
                marginTop: '8px',
                borderRadius: '50%',
                backgroundColor: roles.primary,
              })}
            />
          )}
        </ListItemButton>
      )}
    </NotificationIdentity>
  )
}
