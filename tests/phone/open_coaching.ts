import type { TextKey } from '../../src/core/texts/text_table'
import type { Phone } from './phone'

/** Leads from the home page to one of a coach's pages. */
export async function openCoaching(phone: Phone, page: 'programs' | 'athletes' | 'assignments') {
  await phone.tap('label.open_menu')
  const section: TextKey =
    page === 'programs' ? 'workout.dashboard.workout_menu' : 'workout.dashboard.athletes_menu'
  await phone.tap(section)
  // Finds the entry by its text alone, because the button also contains the name of the sport.
  const entry = phone.page
    .getByRole('button')
    .getByText(phone.words(`workout.management.${page}`), { exact: true })
  await entry.tap()
}

/** The first card of the list on the page in front. */
export const firstCard = (phone: Phone) => phone.page.locator('h3:not([inert] *)').first()
