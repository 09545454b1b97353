import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import { YearPickerField } from '@/presentation/shared/pickers/year_picker_field'
import { showView } from '@/presentation/shared/testing/show_view'
import { AppDropdownField } from './app_dropdown_field'
import { AppForm, useAppForm } from './app_form'
import { AppSingleChoiceGroup } from './app_single_choice_group'
import { AppTextField } from './app_text_field'
import { LowercaseAlphanumericFormatter } from './lowercase_alphanumeric_formatter'
import { WholeAmountFormatter } from './whole_amount_formatter'

const formatters = { name: new LowercaseAlphanumericFormatter(), price: new WholeAmountFormatter('en', 13) }

function Form({ onSave }: { onSave: () => void }) {
  const form = useAppForm()
  const [values, setValues] = useState({ name: '', price: '' })
  const save = () => form.validate() && onSave()
  return (
    <AppForm form={form} onSubmitted={save}>
      {(['name', 'price'] as const).map((key) => (
        <AppTextField
          key={key}
          label={key}
          value={values[key]}
          onChanged={(text) => setValues((others) => ({ ...others, [key]: text }))}
          formatter={formatters[key]}
          validate={(text) => (text ? null : key === 'name' ? 'errors.name_required' : 'no price')}
        />
      ))}
      <button type="button" onClick={save}>
        save
      </button>
    </AppForm>
  )
}

const name = page.getByRole('textbox', { name: 'name' })
const price = page.getByRole('textbox', { name: 'price' })

test('focuses the first invalid field and shows its error, and saves a valid form', async () => {
  const save = vi.fn()
  showView(<Form onSave={save} />)
  await page.getByRole('button', { name: 'save' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Name is required')
  await expect.element(name).toHaveFocus()
  await expect.element(price).toBeInvalid()

  await userEvent.keyboard('Sara{Enter}')
  await expect.element(name).toBeValid()
  await expect.element(price).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('no price')
  expect(save).not.toHaveBeenCalled()
  await userEvent.keyboard('1250{Enter}')
  expect(save).toHaveBeenCalledOnce()
})

test('asks before a dialog with changed fields closes, even if the change was made in a picker above it', async () => {
  function Honour() {
    const [year, setYear] = useState<number | null>(null)
    return (
      <AppForm form={useAppForm()}>
        <YearPickerField label="Year" value={year} onChanged={setYear} />
      </AppForm>
    )
  }
  const navigator = showView(null)
  const tapBeside = async () => {
    // The dialog ignores a tap right after it has opened, because that was meant for what was there before.
    await new Promise((passed) => setTimeout(passed, 700))
    await page.elementLocator(document.body).click({ position: { x: 1, y: 1 } })
  }
  const open = async () => {
    navigator.push(() => <Honour />, { kind: 'dialog' })
    await expect.element(page.getByRole('button', { name: 'Year' })).toBeVisible()
  }
  await open()
  await tapBeside()
  await expect.poll(() => navigator.routes.length).toBe(0)
  await open()
  await page.getByRole('button', { name: 'Year' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect.poll(() => navigator.routes.length).toBe(1)
  for (const leave of [tapBeside, () => navigator.back()]) {
    await leave()
    await page.getByRole('button', { name: 'Keep editing' }).last().click()
    await expect.poll(() => navigator.routes.length).toBe(1)
  }
})

const none = { value: null, validate: () => 'error.city_required', onChanged: () => {} }
const options = [{ value: 'shiraz', label: 'Shiraz' }]

test.each<[string, ReactNode]>([
  ['menu', <AppDropdownField key="" {...none} label="City" hint="City" items={options} />],
  ['date', <DateWheelPicker key="" {...none} labelKey="label.birth_date" />],
  ['year', <YearPickerField key="" {...none} label="Year" />],
  [
    'group of choices',
    <AppSingleChoiceGroup
      key=""
      selected={null}
      validate={none.validate}
      onSelected={none.onChanged}
      options={options}
      columnsFor={() => 1}
    />,
  ],
])('validates and focuses a %s like any other field', async (_, field) => {
  const form = { current: null as ReturnType<typeof useAppForm> | null }
  function Form() {
    form.current = useAppForm()
    return <AppForm form={form.current}>{field}</AppForm>
  }
  showView(<Form />)
  const control = page.getByRole('button').first()
  await expect.element(control).toHaveAccessibleDescription('')
  expect(form.current?.validate()).toBe(false)
  await expect.element(control).toHaveFocus()
  await expect.element(control).toHaveAccessibleDescription('City is required')
})

test('keeps the caret where the user types, even after a refused edit', async () => {
  showView(<Form onSave={() => {}} />)
  await price.click()
  await userEvent.keyboard('1234567{ArrowLeft}{ArrowLeft}{ArrowLeft}8x9')
  await expect.element(price).toHaveValue('123,489,567')
  await name.click()
  await userEvent.keyboard('ab{ArrowLeft}X_Y')
  await expect.element(name).toHaveValue('axyb')
})

test('the action key works while a word is composed, unless the input method needs it', async () => {
  showView(<Form onSave={() => {}} />)
  await name.click()
  await cdp().send('Input.imeSetComposition', { text: 'Ali', selectionStart: 3, selectionEnd: 3 })
  const pressEnter = (code: number) =>
    cdp().send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: code })
  await pressEnter(229)
  await expect.element(name).toHaveFocus()
  await pressEnter(13)
  await expect.element(price).toHaveFocus()
  await expect.element(name).toHaveValue('ali')
})

test('leaves the text of an input method as it is until its composition has ended', async () => {
  showView(<Form onSave={() => {}} />)
  await name.click()
  await cdp().send('Input.imeSetComposition', { text: 'Ali', selectionStart: 3, selectionEnd: 3 })
  await expect.element(name).toHaveValue('Ali')
  await cdp().send('Input.insertText', { text: 'Ali-R' })
  await expect.element(name).toHaveValue('alir')
})

test('a field with a fixed number of rows does not measure its text', async () => {
  showView(<AppTextField label="program" multiline rows={6} value="" onChanged={() => {}} />)
  await expect.element(page.getByRole('textbox')).toBeVisible()
  // The view library measures in a second, hidden text area.
  expect(document.querySelectorAll('textarea')).toHaveLength(1)
})
