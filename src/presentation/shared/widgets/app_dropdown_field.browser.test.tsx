import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '../testing/show_view'
import { AppDropdownField } from './app_dropdown_field'
import { AppForm, useAppForm } from './app_form'

test('tells of another choice, not of the same one or of none', async () => {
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

test('a form that needs a choice says so below the field, until there is one', async () => {
  function Form() {
    const form = useAppForm()
    const [city, setCity] = useState<string | null>(null)
    return (
      <AppForm form={form}>
        <AppDropdownField
          label="City"
          hint="Select city"
          value={city}
          items={[{ label: 'Tehran', value: 'tehran' }]}
          onChanged={setCity}
          validate={(chosen) => (chosen ? null : 'error.city_required')}
        />
        <button type="button" onClick={() => form.validate()}>
          save
        </button>
      </AppForm>
    )
  }
  showView(<Form />)
  await page.getByRole('button', { name: 'save' }).click()
  const field = page.getByRole('button', { name: 'City' })
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveAccessibleDescription('City is required')
  await field.click()
  await page.getByRole('option').click()
  await expect.element(field).toHaveAccessibleDescription('')
})
