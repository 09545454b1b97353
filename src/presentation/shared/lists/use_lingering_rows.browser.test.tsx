import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { useLingeringRows } from './use_lingering_rows'

test('keeps removed rows in their places while others are removed, and shows new rows at once', async () => {
  let change = (_: readonly string[]) => {}
  function Rows() {
    const [names, setNames] = useState<readonly string[]>(['Sara', 'Arash', 'Kaveh'])
    const { rows, hasGone } = useLingeringRows(names)
    change = setNames
    return rows.map((name) => (
      <p key={name} inert={hasGone(name)}>
        {name}
      </p>
    ))
  }
  showView(<Rows />)
  const shown = () =>
    [...document.querySelectorAll('p')].map(
      ({ textContent, inert }) => `${textContent}${inert ? ' gone' : ''}`,
    )
  await expect.element(page.getByText('Sara')).toBeVisible()
  change(['Arash', 'Kaveh'])
  await expect.poll(shown).toEqual(['Sara gone', 'Arash', 'Kaveh'])
  change(['Kaveh'])
  await expect.poll(shown).toEqual(['Sara gone', 'Arash gone', 'Kaveh'])
  await expect.poll(shown, { timeout: 3000 }).toEqual(['Kaveh'])
  change(['Mina', 'Kaveh'])
  await expect.poll(shown).toEqual(['Mina', 'Kaveh'])
})
