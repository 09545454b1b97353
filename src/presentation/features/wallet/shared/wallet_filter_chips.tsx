import { useTranslate } from '@/core/texts/translate'
import { FilterChips } from '@/presentation/shared/forms/filter_chips'

interface WalletFilterChipsProps {
  /** What a screen reader calls the group. */
  label: string
  values: readonly string[]
  /** Null stands for all. */
  selected: string | null
  /** The prefix of the text keys. Each value is appended to it. */
  texts: 'financial.kind.' | 'financial.status.'
  /** Called even for the value that is already selected. */
  onSelected: (value: string | null) => void
}

/** Lets the user choose one of a few values, or all of them. */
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
