import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Cubit } from '@/platform/state_holders/cubit'
import { useCubitState } from '@/platform/state_holders/hooks'
import { showView } from '@/presentation/shared/testing/show_view'
import { HeaderMenu } from './header_menu'

test('applies the menu to the photo to which the user has just swiped', async () => {
  const deleted: number[] = []
  const cubit = new (class extends Cubit<{ shown: number }> {
    readonly swipe = (shown: number) => this.emit({ shown })
  })({ shown: 0 })
  function Photos() {
    const { shown } = useCubitState(cubit)
    return (
      <>
        <div
          data-testid="photos"
          style={{ width: 100, overflow: 'auto' }}
          onScroll={({ currentTarget }) => cubit.swipe(currentTarget.scrollLeft / 100)}
        >
          <div style={{ width: 300, height: 100 }} />
        </div>
        <HeaderMenu
          items={[{ value: shown, icon: DeleteOutlineRounded, label: 'Delete' }]}
          onChosen={(photo) => deleted.push(photo)}
        />
      </>
    )
  }
  showView(<Photos />)
  const menu = page.getByRole('button')
  await expect.element(menu).toBeVisible()
  // The scroll event comes with the next frame, after the click.
  page.getByTestId('photos').element().scrollTo({ left: 200, behavior: 'instant' })
  menu.element().dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await expect.poll(() => deleted).toEqual([2])
})
