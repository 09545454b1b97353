import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { useUnsavedChanges } from './use_unsaved_changes'

function Letter() {
  useUnsavedChanges({ isDirty: true })
  return <p>Letter</p>
}

test('closes the question about unsaved changes together with the page', async () => {
  const navigator = showView(null)
  const letter = navigator.open(() => <Letter />)
  await expect.element(page.getByText('Letter')).toBeVisible()
  navigator.back()
  await expect.element(page.getByText('Unsaved changes')).toBeVisible()
  navigator.close(letter)
  await expect.poll(() => navigator.openRoutes).toEqual([])
})
