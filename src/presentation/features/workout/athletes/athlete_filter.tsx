import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import { Box, IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { AthleteField } from './athlete_field'

interface AthleteFilterProps {
  /** Null for all. */
  athleteId: string | null
  /** Answers the athlete's id. Absent where nobody can be chosen. */
  pickAthlete?: () => Promise<string | undefined>
  onChanged: (athleteId: string | null) => void
}

/** Has a coach's list show what is about one athlete. */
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
