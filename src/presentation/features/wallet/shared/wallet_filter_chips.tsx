import { useTranslate } from '@/core/texts/translate'
import { FilterChips } from '@/presentation/shared/forms/filter_chips'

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
export function WalletFilterChips({ values, texts, ...chips }: WalletFilterChipsProps) {
  const translate = useTranslate()
  const nameOf = (value: string) =>
    translate.getByName(texts === 'financial.kind.' ? `financial.kind.${value}` : `financial.status.${value}`)
  return (
    <FilterChips
      {...chips}
      values={[null, ...values]}
      nameOf={(value) => (value === null ? translate.get('label.all') : nameOf(value))}
    />
  )
}
