import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fromJalali } from '@/platform/calendar/jalali_date'
import { AppForm, type AppFormState, useAppForm } from '@/presentation/shared/forms/app_form'
import { showView } from '@/presentation/shared/testing/show_view'
import { DateWheelPicker } from './date_wheel_picker'

const day = (month: number, day: number) => fromJalali({ year: 1403, month, day })

test('refuses an incomplete date until it is completed or cleared', async () => {
  let form: AppFormState | undefined
  function Form() {
    form = useAppForm()
    return (
      <AppForm form={form}>
        <DateWheelPicker labelKey="label.birth_date" value={null} onChanged={() => {}} />
      </AppForm>
    )
  }
  showView(<Form />)
  const day = page.getByRole('button').first()
  await expect.element(day).toHaveTextContent('Day')
  expect(form?.validate()).toBe(true)
  await day.click()
  await page.getByRole('dialog').getByRole('button').click()
  await expect.element(day).toHaveTextContent('1')
  expect(form?.validate()).toBe(false)
  await page.getByRole('button', { name: 'Clear date' }).click()
  await expect.element(day).toHaveTextContent('Day')
  expect(form?.validate()).toBe(true)
})

test('reports a chosen part as a date, and refuses one after the limit', async () => {
  const changed = vi.fn()
  showView(
    <DateWheelPicker
      labelKey="label.birth_date"
      value={day(6, 31)}
      lastDate={day(7, 5)}
      onChanged={changed}
    />,
    'fa',
  )
  const chooseMonth = async (name: string) => {
    await page.getByRole('button', { name: 'شهریور' }).click()
    await page.getByRole('option', { name }).click()
    await expect.element(page.getByRole('option', { selected: true })).toHaveTextContent(name)
    await page.getByRole('dialog').getByRole('button').click()
  }
  await chooseMonth('مهر')
  await expect.element(page.getByText('۱۴۰۳/۰۷/۰۵')).toBeVisible()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(changed).not.toHaveBeenCalled()
  await chooseMonth('مرداد')
  await expect.poll(() => changed.mock.calls).toEqual([[day(5, 31)]])
})
