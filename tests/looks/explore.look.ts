/*
 * Shows the explore page as a grid, as a list and with its filters open. All three start from the
 * grid, after it has loaded and come to rest.
 */
import { coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function openExplore(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.explore')
  await phone.find('button', 'label.grid_view').waitFor()
  await phone.settle()
}

export const screens: Screens = {
  explore: openExplore,
  explore_list: async (phone) => {
    await openExplore(phone)
    await phone.tap('label.list_view')
  },
  explore_filters: async (phone) => {
    await openExplore(phone)
    await phone.page.getByRole('button', { name: phone.words('label.explore_filters') }).tap()
    // Chooses a filter too, so that the picture shows one in use.
    await phone.tap('label.mentor')
  },
}
