import { athlete } from '../../local_services/people/first_people'
import { journeyAtHome } from './journey'

journeyAtHome('a search for people keeps its filter when another sport is opened', async ({ takePhone }) => {
  const phone = await takePhone({ of: athlete })
  const { page } = phone
  const found = (count: string) => page.getByRole('status').filter({ hasText: count }).waitFor()
  await phone.open()
  await phone.tap('label.explore')
  await page.getByRole('button', { name: phone.words('label.explore_filters') }).tap()
  await phone.tap('label.gender_female')
  await phone.tap('label.apply_filters')
  await found('۴')
  await phone.tap('label.list_view')

  await page.getByRole('button', { name: phone.words('label.explore_filters') }).tap()
  await page.getByRole('button', { name: /^رشته / }).tap()
  await phone.tap('label.all', 'option')
  await phone.tap('label.apply_filters')
  await found('۴۰')

  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_workspace')
  await page.getByRole('button', { name: 'شنا' }).last().click()
  await phone.find('button', 'label.join_workspace').waitFor({ state: 'hidden' })
  await phone.back()
  await phone.find('button', 'label.gender_female').waitFor()
  await phone.see('label.reset')
})
