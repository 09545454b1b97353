import { Box, Chip } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'

interface WalletFilterChipsProps {
  /** What a screen reader calls the choice. */
  label: string
  values: readonly string[]
  /** Null for all. */
  selected: string | null
  /** The beginning of the texts' keys; the values are their ends. */
  texts: 'financial.kind.' | 'financial.status.'
  /** Hears also of the one that is selected already. */
  onSelected: (value: string | null) => void
}

/** One of a few values, or all of them. */
export function WalletFilterChips({ label, values, selected, texts, onSelected }: WalletFilterChipsProps) {
  const translate = useTranslate()
  const nameOf = (value: string) =>
    translate.getByName(texts === 'financial.kind.' ? `financial.kind.${value}` : `financial.status.${value}`)
  return (
    <Box role="group" aria-label={label} sx={{ height: choiceRowHeight }}>
      <HorizontalScrollIndicator>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', height: '100%' }}>
          {[null, ...values].map((value) => (
            <Chip
              key={value}
              label={value === null ? translate.get('financial.all') : nameOf(value)}
              aria-pressed={value === selected}
              onClick={() => onSelected(value)}
            />
          ))}
        </Box>
      </HorizontalScrollIndicator>
    </Box>
  )
}
