import AppRegistrationRounded from '@mui/icons-material/AppRegistrationRounded'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import { Box, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { SportsMemberDetails } from '@/domain/sports_profile/sports_workspace_profile'

type CoachStatusProps = Pick<SportsMemberDetails, 'currentMentorId' | 'currentMentorName'>

/** Shows whether an athlete has a coach. This depends on their relationships, and cannot be edited here. */
export function CoachStatus({ currentMentorId, currentMentorName }: CoachStatusProps) {
  const translate = useTranslate()
  const hasCoach = currentMentorId !== null
  const Icon = hasCoach ? VerifiedUserOutlined : AppRegistrationRounded
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        padding: '16px',
        borderRadius: '12px',
        ...(hasCoach
          ? { backgroundColor: roles.surfaceContainerHigh, color: roles.onSurface }
          : { backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer }),
      })}
    >
      <Icon />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="div" variant="bodyLarge" sx={{ color: 'inherit', fontWeight: 700 }}>
          {hasCoach
            ? `${translate.get('label.workspace_coach')}: ${currentMentorName ?? ''}`.trim()
            : translate.get('label.looking_for_mentor')}
        </Typography>
        <Typography component="div" variant="bodySmall" sx={{ marginTop: '4px', color: 'inherit' }}>
          {translate.get(hasCoach ? 'label.has_mentor_auto_hint' : 'label.looking_for_mentor_auto_hint')}
        </Typography>
      </Box>
    </Box>
  )
}
