import type { TextKey } from '../../src/core/texts/text_table'
import type { Phone } from './phone'

/** From the home page to one of a coach's pages. */
export async function openCoaching(phone: Phone, page: 'programs' | 'athletes' | 'assignments') {
  await phone.tap('label.open_menu')
  const section: TextKey =
    page === 'programs' ? 'workout.dashboard.workout_menu' : 'workout.dashboard.athletes_menu'
  await phone.tap(section)
  await phone.tap(`workout.management.${page}`)
}

/** Chooses what can be done with a program of the library. */
export async function actOnProgram(phone: Phone, name: string, action: TextKey) {
  await phone.page.getByRole('heading', { name }).waitFor()
  await phone.page
    .locator('div', { has: phone.page.getByRole('heading', { name }) })
    .getByRole('button', { name: phone.words('workout.builder.actions') })
    .last()
    .tap()
  await phone.tap(action, 'menuitem')
}
