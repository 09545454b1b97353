/*
 * Offers two ways to join a sport and reports the choice through `onJoin`, keeping no state of its
 * own. A tap on the card passes 'member', and the outlined button below it passes 'mentor'.
 * `WorkspaceHome` renders this when no workspace is selected and its status is 'ready', and hands
 * its own `onJoin` through. That callback also takes a category, which stays undefined on this way
 * in, because nothing has been picked yet.
 */
import ArrowForwardRounded from '@mui/icons-material/ArrowForwardRounded'
import DirectionsRunRounded from '@mui/icons-material/DirectionsRunRounded'
import SchoolRounded from '@mui/icons-material/SchoolRounded'
import SportsGymnasticsRounded from '@mui/icons-material/SportsGymnasticsRounded'
import { Button, Card, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** Lets users without a membership join their first sport, as an athlete or as a coach. */
export function NoWorkspaceHome({ onJoin }: { onJoin: (role: WorkspaceRoleType) => void }) {
  // The button within the card has no handler of its own: its click bubbles up to the card, so one
  // tap makes one call. With its own `onJoin` it would report twice. For the same reason the
  // mentor button stays outside the card, where its click cannot also report 'member'.
  const translate = useTranslate()
  return (
    <Stack spacing="16px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
      <Stack sx={{ alignItems: 'center', padding: '24px 0 8px', textAlign: 'center' }}>
        <SportsGymnasticsRounded color="primary" sx={{ fontSize: 56 }} />
        <Typography variant="titleLarge" component="h2" sx={{ marginTop: '12px' }}>
          {translate.get('workout.home.start_title')}
        </Typography>
        <Typography sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}>
          {translate.get('workout.home.choose_role')}
        </Typography>
      </Stack>
      <Card
        elevation={0}
        // Also handles taps on the button within the card.
        onClick={() => onJoin('member')}
        sx={({ roles }) => ({
          cursor: 'pointer',
          display: 'grid',
          gap: '8px',
          padding: '20px',
          borderRadius: '20px',
          color: roles.onPrimaryContainer,
          backgroundColor: roles.primaryContainer,
        })}
      >
        <DirectionsRunRounded sx={{ fontSize: 32 }} />
        <Typography variant="titleMedium" component="h3">
          {translate.get('workout.home.member_title')}
        </Typography>
        <Typography variant="bodyMedium">{translate.get('workout.home.member_description')}</Typography>
        <Button
          variant="contained"
          endIcon={<ArrowForwardRounded sx={mirroredIcon} />}
          sx={{ marginTop: '8px' }}
        >
          {translate.get('label.join_workspace')}
        </Button>
      </Card>
      <Button variant="outlined" startIcon={<SchoolRounded />} onClick={() => onJoin('mentor')}>
        {translate.get('label.mentor_workspace_entry')}
      </Button>
    </Stack>
  )
}
