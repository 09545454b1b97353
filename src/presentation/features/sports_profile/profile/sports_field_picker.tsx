import SportsRounded from '@mui/icons-material/SportsRounded'
import { Box, Chip } from '@mui/material'

interface SportsFieldPickerProps {
  fields: readonly { id: string; label: string }[]
  selectedId: string | null
  onSelected: (id: string) => void
}

/** Lets the viewer choose one of the user's sports. */
export function SportsFieldPicker({ fields, selectedId, onSelected }: SportsFieldPickerProps) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '12px' }}>
      {fields.map(({ id, label }) => (
        <Chip
          key={id}
          icon={<SportsRounded />}
          label={label}
          aria-pressed={id === selectedId}
          onClick={() => onSelected(id)}
          sx={{ gap: '8px' }}
        />
      ))}
    </Box>
  )
}
