import AddRounded from '@mui/icons-material/AddRounded'
import AddTaskRounded from '@mui/icons-material/AddTaskRounded'
import { Box, Button, Checkbox, CircularProgress, ListItemButton, Typography } from '@mui/material'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { searchByName } from '@/domain/workout/movements/movement_name'
import type { WorkoutMovement, WorkoutMovementSelection } from '@/domain/workout/movements/workout_movement'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { equalValues } from '@/platform/state_holders/equal_values'
import { useCubitState } from '@/platform/state_holders/hooks'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { PageControls } from '@/presentation/shared/layout/page_controls'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { askForCategory, askForMovement } from './ask_for_names'
import { LibraryFailure } from './library_failure'
import { MovementCategories } from './movement_categories'
import type { MovementLibraryCubit } from './movement_library_cubit'
import { MovementSearch } from './movement_search'

/**
 * Lets a coach choose a movement, or create a missing one. If the caller keeps the library, the next call opens it at
 * the same category and page.
 */
export const pickMovement = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
): Promise<WorkoutMovement | undefined> =>
  navigator.push<WorkoutMovement>(() => <OneMovement library={library} />, { kind: 'sheet' })

/** Lets a coach choose any number of movements. Those in `chosen` are selected from the start. */
export const pickMovements = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
  chosen: readonly WorkoutMovement[] = [],
): Promise<WorkoutMovementSelection | undefined> =>
  navigator.push<WorkoutMovementSelection>(() => <ManyMovements library={library} chosen={chosen} />, {
    kind: 'sheet',
  })

function OneMovement({ library }: { library: MovementLibraryCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<WorkoutMovement>()
  const isReady = useCubitState(library, ({ selectedId, isSaving }) => selectedId !== null && !isSaving)
  const create = async () => {
    const created = await askForMovement(navigator, library)
    if (created) close(created)
  }
  return (
    <Picker
      library={library}
      onAddCategory={() => askForCategory(navigator, library)}
      actions={() => (
        <Button variant="outlined" startIcon={<AddRounded />} disabled={!isReady} onClick={create}>
          {translate.get('workout.movement.create_button')}
        </Button>
      )}
    >
      {(movement) => (
        <ListItemButton onClick={() => close(movement)} sx={tileStyle}>
          <Name>{movement.name}</Name>
          <AddTaskRounded color="primary" />
        </ListItemButton>
      )}
    </Picker>
  )
}

interface ManyMovementsProps {
  library: MovementLibraryCubit
  chosen: readonly WorkoutMovement[]
}

function ManyMovements({ library, chosen }: ManyMovementsProps) {
  const translate = useTranslate()
  const close = useClose<WorkoutMovementSelection>()
  const [first] = useState(() => new Map(chosen.map((one) => [one.movementId, one])))
  /** In the order in which they were chosen. */
  const [picked, setPicked] = useState(first)
  useUnsavedChanges({ isDirty: !equalValues(new Set(picked.keys()), new Set(first.keys())) })
  const pick = (movements: readonly WorkoutMovement[], isPicked: boolean) => {
    const next = new Map(picked)
    for (const one of movements) {
      if (!isPicked) next.delete(one.movementId)
      else if (!next.has(one.movementId)) next.set(one.movementId, one)
    }
    setPicked(next)
  }
  const confirm = () => {
    const categories = library.state.categories ?? []
    const categoryNames = new Map(categories.map(({ id, name }) => [id, name]))
    close({ movements: [...picked.values()], categoryNames })
  }
  return (
    <Picker
      library={library}
      actions={(shown) => (
        <>
          <Button onClick={() => pick(shown, true)}>{translate.get('workout.ai.select_page')}</Button>
          <Button onClick={() => pick(shown, false)}>{translate.get('workout.ai.clear_page')}</Button>
        </>
      )}
      bottom={
        <Button variant="filled" fullWidth onClick={confirm}>
          {translate.get('workout.ai.confirm_selection', { count: picked.size })}
        </Button>
      }
    >
      {(movement) => {
        const isPicked = picked.has(movement.movementId)
        return (
          <ListItemButton
            role="checkbox"
            aria-checked={isPicked}
            selected={isPicked}
            onClick={() => pick([movement], !isPicked)}
            sx={tileStyle}
          >
            <Checkbox checked={isPicked} tabIndex={-1} disableRipple aria-hidden sx={{ padding: 0 }} />
            <Name>{movement.name}</Name>
          </ListItemButton>
        )
      }}
    </Picker>
  )
}

interface PickerProps {
  library: MovementLibraryCubit
  onAddCategory?: () => void
  /** Called with the movements on this page that match the search. */
  actions: (shown: readonly WorkoutMovement[]) => ReactNode
  bottom?: ReactNode
  /** Builds a row. */
  children: (movement: WorkoutMovement) => ReactNode
}

function Picker({ library, onAddCategory, actions, bottom, children }: PickerProps) {
  const translate = useTranslate()
  const state = useCubitState(library)
  const { categories, selectedId, movements, page, hasMore, isLoading, isSaving, failure } = state
  const [search, setSearch] = useState({ text: '', about: selectedId })
  const text = search.about === selectedId ? search.text : ''
  const found = searchByName(movements ?? [], text)
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => void library.open(), [library])

  const content = () => {
    if (found.length > 0) {
      return (
        <>
          {failure && <LibraryFailure isCompact failure={failure} onRetry={library.retry} />}
          <Virtualizer key={`${selectedId}/${page}`} data={found} scrollRef={list}>
            {(movement) => <div key={movement.movementId}>{children(movement)}</div>}
          </Virtualizer>
        </>
      )
    }
    if (isLoading) return <CircularProgress sx={{ display: 'block', margin: '32px auto' }} />
    if (failure) return <LibraryFailure isCompact={false} failure={failure} onRetry={library.retry} />
    return (
      <Typography sx={{ padding: '32px 16px', textAlign: 'center' }}>
        {translate.get(
          categories?.length === 0
            ? 'workout.movement.no_category'
            : movements?.length
              ? 'workout.editor.no_results'
              : 'workout.program.no_movements',
        )}
      </Typography>
    )
  }
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '85dvh' }}>
      <SheetHandle />
      <Box sx={{ flex: 'none', maxHeight: '55%', overflow: 'auto', paddingInline: '16px' }}>
        <Typography variant="titleLarge" component="h2">
          {translate.get('workout.movement.choose')}
        </Typography>
        <MovementCategories
          categories={categories ?? []}
          selectedId={selectedId}
          enabled={!isSaving}
          onSelected={library.select}
          onAdd={onAddCategory}
        />
        {onAddCategory && categories?.length === 0 && (
          <Typography variant="bodyMedium">
            {translate.get('workout.movement.create_category_first')}
          </Typography>
        )}
        <Box sx={{ paddingTop: '8px' }}>
          <MovementSearch
            library={library}
            text={text}
            onChanged={(next) => setSearch({ text: next, about: selectedId })}
          />
        </Box>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', paddingBlock: '8px' }}>
          {actions(found)}
        </Box>
        <PageControls
          page={page}
          hasNext={hasMore}
          busy={isLoading || isSaving}
          onPrevious={() => library.turnTo(page - 1)}
          onNext={() => library.turnTo(page + 1)}
          hintKey="workout.movement.page_search_hint"
        />
      </Box>
      <Box ref={list} sx={{ flex: 1, minHeight: 0, overflow: 'auto', padding: '8px 16px' }}>
        {content()}
      </Box>
      <Box sx={{ padding: '8px 16px calc(8px + env(safe-area-inset-bottom))' }}>{bottom}</Box>
    </Box>
  )
}

function Name({ children }: { children: string }) {
  return (
    <WrittenText component="span" variant="bodyLarge" sx={{ flex: 1 }}>
      {children}
    </WrittenText>
  )
}

const tileStyle = { gap: '12px', minHeight: 52, marginBottom: '4px', borderRadius: '12px' } as const
