import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, Button, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'

/** Says why nothing but the history is there, with the way back in. */
export function MembershipEnded({ onRenew }: { onRenew: () => void }) {
  const translate = useTranslate()
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: '8px 12px',
        padding: '12px 16px',
        color: roles.onSecondaryContainer,
        backgroundColor: roles.secondaryContainer,
      })}
    >
      <HistoryRounded />
      <Typography variant="bodyMedium" sx={{ flex: '1 1 200px' }}>
        {translate.get('sports.subscription.read_only')}
      </Typography>
      <Button onClick={onRenew}>{translate.get('sports.subscription.renew')}</Button>
    </Box>
  )
}
