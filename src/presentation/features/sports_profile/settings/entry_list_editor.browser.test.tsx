import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import type { WorkspaceProfileEntry } from '@/domain/sports_profile/sports_workspace_profile'
import { showView } from '@/presentation/shared/testing/show_view'
import { EntryListEditor } from './entry_list_editor'

test('right after an honour was deleted, another one can be edited', async () => {
  let titles: string[] = []
  function Honours() {
    const [entries, setEntries] = useState<readonly WorkspaceProfileEntry[]>(
      ['First', 'Second', 'Third', 'Fourth'].map((title) => ({ title, description: '', year: null })),
    )
    titles = entries.map(({ title }) => title)
    return <EntryListEditor entries={entries} enabled onChanged={setEntries} />
  }
  showView(<Honours />)
  await page.getByRole('button', { name: 'Delete' }).first().click()
  await page.getByText('Third').click()
  const title = page.getByRole('textbox').first()
  await expect.element(title).toHaveValue('Third')
  // While the user is typing, no row may move to another position.
  await new Promise((passed) => setTimeout(passed, 1200))
  await title.fill('Third!')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => titles).toEqual(['Second', 'Third!', 'Fourth'])
})
