import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import { Box, IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { AthleteField } from './athlete_field'

interface AthleteFilterProps {
  /** Null for all athletes. */
  athleteId: string | null
  /** Lets the coach choose an athlete, and returns the id. Missing where nobody can be chosen. */
  pickAthlete?: () => Promise<string | undefined>
  onChanged: (athleteId: string | null) => void
}

/** Limits a coach's list to one athlete. */
export function AthleteFilter({ athleteId, pickAthlete, onChanged }: AthleteFilterProps) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px' }}>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <AthleteField
          athleteId={athleteId}
          subtitle={translate.get('workout.order.athlete_selected')}
          enabled={pickAthlete !== undefined}
          onPick={async () => {
            const picked = await pickAthlete?.()
            if (picked) onChanged(picked)
          }}
        />
      </Box>
      {athleteId && (
        <IconButton aria-label={translate.get('workout.order.clear_athlete')} onClick={() => onChanged(null)}>
          <PersonOffOutlined />
        </IconButton>
      )}
    </Box>
  )
}
