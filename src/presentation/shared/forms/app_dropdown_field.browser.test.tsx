import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { AppDropdownField } from './app_dropdown_field'

test('reports a newly chosen item, but not the one that was selected before, nor a dismissed menu', async () => {
  const changed = vi.fn()
  const items = ['Tehran', 'Shiraz'].map((label, value) => ({ label, value }))
  const navigator = showView(
    <AppDropdownField label="City" hint="Select city" value={0} items={items} onChanged={changed} />,
  )
  const field = page.getByRole('button', { name: 'City Tehran' })
  await field.click()
  await page.getByRole('option', { name: 'Tehran' }).click()
  await expect.element(field).toHaveFocus()
  await field.click()
  navigator.back()
  await expect.element(field).toHaveFocus()
  expect(changed).not.toHaveBeenCalled()
  await field.click()
  await page.getByRole('option', { name: 'Shiraz' }).click()
  await expect.poll(() => changed.mock.calls).toEqual([[1]])
})

test('keeps what the form has loaded while the menu was open', async () => {
  let load = (_: string) => {}
  function Form() {
    const [values, setValues] = useState({ city: '', country: '' })
    load = (country) => setValues({ ...values, country })
    return (
      <>
        <AppDropdownField
          label="City"
          hint="Select city"
          value={values.city}
          items={[{ label: 'Tehran', value: 'tehran' }]}
          onChanged={(city) => setValues({ ...values, city })}
        />
        <output>{Object.values(values).join()}</output>
      </>
    )
  }
  showView(<Form />)
  await page.getByRole('button', { name: 'City' }).click()
  load('iran')
  await page.getByRole('option').click()
  await expect.element(page.getByText('tehran,iran')).toBeVisible()
})
