import FemaleRounded from '@mui/icons-material/FemaleRounded'
import MaleRounded from '@mui/icons-material/MaleRounded'
import { Box } from '@mui/material'
import { useId } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { ProfileGender } from '@/domain/profile/profile_gender'
import { AppChoiceTile } from '@/presentation/shared/forms/app_choice_tile'
import { AppFieldLabel } from '@/presentation/shared/forms/app_field_label'

interface GenderSelectorProps {
  value: ProfileGender
  onChanged: (gender: ProfileGender) => void
  enabled: boolean
}

const icons = { male: MaleRounded, female: FemaleRounded }

/** A tap on the selected gender clears the selection. */
export function GenderSelector({ value, onChanged, enabled }: GenderSelectorProps) {
  const translate = useTranslate()
  const id = useId()
  return (
    <Box role="group" aria-labelledby={id} sx={{ containerType: 'inline-size' }}>
      <AppFieldLabel id={id} text={translate.get('label.gender')} />
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: '1fr 1fr',
          gap: '8px',
          marginTop: '8px',
          '@container (width < 260px)': { gridTemplateColumns: '1fr' },
        }}
      >
        {(['male', 'female'] as const).map((gender) => (
          <AppChoiceTile
            key={gender}
            label={translate.get(`label.gender_${gender}`)}
            icon={icons[gender]}
            selected={value === gender}
            enabled={enabled}
            onTap={() => onChanged(value === gender ? 'unknown' : gender)}
          />
        ))}
      </Box>
    </Box>
  )
}
