import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, Button, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'

/** Explains why only the history is available, and offers to renew the membership. */
export function MembershipEnded({ onRenew }: { onRenew: () => void }) {
  const translate = useTranslate()
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        padding: '12px 16px 4px',
        color: roles.onSecondaryContainer,
        backgroundColor: roles.secondaryContainer,
      })}
    >
      <HistoryRounded />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="bodyMedium">{translate.get('sports.subscription.read_only')}</Typography>
        <Button onClick={onRenew} sx={{ marginInlineStart: '-12px' }}>
          {translate.get('sports.subscription.renew')}
        </Button>
      </Box>
    </Box>
  )
}
