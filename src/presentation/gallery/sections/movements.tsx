import { Button, Stack } from '@mui/material'
import { success } from '@/core/errors/result'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { useOwned } from '@/platform/bloc/hooks'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { MovementLibraryCubit } from '@/presentation/features/workout/movements/movement_library_cubit'
import { pickMovement, pickMovements } from '@/presentation/features/workout/movements/movement_picker'
import type { GallerySection } from '../section'

const names = ['اسکات', 'لانگز', 'پرس پا', 'ددلیفت رومانیایی', 'Leg curl']
const movement = (name: string, id: string, movementCategoryId: string): WorkoutMovement => ({
  ...{ movementId: id, name, movementCategoryId, createdByPersonId: '', attachments: [] },
})

/** A library that forgets what is done to it. */
const sampleLibrary = (categories: readonly string[]) =>
  new MovementLibraryCubit({
    categoryId: '',
    movements: {
      listCategories: async () =>
        success(categories.map((name, orderId) => ({ id: name, name, orderId, movementCount: 150 }))),
      list: async (_, category, page) => {
        const items = Array.from({ length: page === 1 ? 100 : 50 }, (_, index) => {
          const place = (page - 1) * 100 + index
          return movement(`${names[place % names.length]} ${place + 1}`, `${category} ${place}`, category)
        })
        return success({ items, next: page === 1 ? 2 : null })
      },
      create: async (_, { name, movementCategoryId }) =>
        success(movement(name, name, movementCategoryId ?? '')),
      createCategory: async (_, name) => success({ id: name, name, orderId: 99, movementCount: 0 }),
      rename: async (_, id, name) => success(movement(name, id, '')),
      renameCategory: async (_, id, name) => success({ id, name, orderId: 0, movementCount: 0 }),
      delete: async () => success(),
      deleteCategory: async () => success(),
      countReferences: async () => success(0),
      setPrimaryAttachment: async (_, id) => success(movement('', id, '')),
      deleteAttachment: async (_, id) => success(movement('', id, '')),
    },
  })

function Pickers() {
  const translate = useTranslate()
  const navigator = useNavigator()
  const library = useOwned(() => sampleLibrary(['پا و باسن', 'سینه', 'پشت', 'سرشانه', 'بازو']))
  const empty = useOwned(() => sampleLibrary([]))
  return (
    <Stack direction="row" spacing="8px">
      <Button variant="filled" onClick={() => pickMovement(navigator, library)}>
        {translate.get('workout.movement.choose')}
      </Button>
      <Button variant="filled" onClick={() => pickMovement(navigator, empty)}>
        {translate.get('workout.movement.no_category')}
      </Button>
      <Button variant="filled" onClick={() => pickMovements(navigator, library)}>
        {translate.get('workout.ai.select_page')}
      </Button>
    </Stack>
  )
}

export const section: GallerySection = {
  title: 'Movements',
  examples: { 'Choosing some': Pickers },
}
