import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import SwapHorizRounded from '@mui/icons-material/SwapHorizRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { fieldErrorColor } from '@/core/theme/components/inputs'
import { useFieldErrorId } from '@/presentation/shared/forms/app_form_field'
import { PersonRow } from '../shared/person_row'

interface AthleteFieldProps {
  /** Null until an athlete is chosen. */
  athleteId: string | null
  enabled?: boolean
  /** Below the athlete's name, such as "Selected athlete". */
  subtitle?: string
  onPick: () => void
}

/** Shows the athlete whom a coach has chosen for the page. A tap lets them choose another one. */
export function AthleteField({ athleteId, enabled = true, subtitle, onPick }: AthleteFieldProps) {
  const translate = useTranslate()
  const errorId = useFieldErrorId()
  return (
    <Box sx={({ roles }) => ({ borderRadius: '16px', backgroundColor: roles.surfaceContainerLow })}>
      {athleteId ? (
        <PersonRow
          userId={athleteId}
          subtitle={subtitle}
          showWorkspace
          trailing={enabled && <SwapHorizRounded />}
          onOpen={enabled ? onPick : undefined}
        />
      ) : (
        <ButtonBase
          disabled={!enabled}
          aria-describedby={errorId}
          onClick={onPick}
          sx={{ ...emptyStyle, border: errorId && `1px solid ${fieldErrorColor}` }}
        >
          <PersonOutlineRounded color="primary" />
          <Typography variant="titleSmall" component="span" sx={{ flex: 1, textAlign: 'left' }}>
            {translate.get('workout.assign.athlete')}
          </Typography>
          <SwapHorizRounded />
        </ButtonBase>
      )}
    </Box>
  )
}

const emptyStyle = {
  gap: '12px',
  width: '100%',
  minHeight: 56,
  padding: '8px 16px',
  borderRadius: '16px',
} as const
