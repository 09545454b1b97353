import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { SearchField } from '@/presentation/shared/forms/search_field'
import type { MovementLibraryCubit } from './movement_library_cubit'

interface MovementSearchProps {
  library: MovementLibraryCubit
  text: string
  onChanged: (text: string) => void
}

/** A search field for the selected category. Names that category, because a missing movement may be in another one. */
export function MovementSearch({ library, text, onChanged }: MovementSearchProps) {
  const translate = useTranslate()
  const { categories, selectedId } = useCubitState(library)
  const open = categories && categories.length > 1 && categories.find(({ id }) => id === selectedId)
  return (
    <SearchField
      hint={translate.get('workout.movement.search_hint')}
      helperText={
        text && open ? translate.get('workout.movement.search_scope', { name: open.name }) : undefined
      }
      value={text}
      onChanged={onChanged}
    />
  )
}
