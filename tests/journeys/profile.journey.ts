import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { choosePicture } from '../phone/choose_picture'
import { proveNumber, signIn } from '../phone/sign_in'
import { journey } from './journey'

journey('a new user completes a profile in spite of restarts and a lost network', async ({ phone }) => {
  await phone.open()
  await proveNumber(phone, { mobile: '+989121112233' })
  await phone.see('profile_onboarding.name')
  await phone.back()
  await phone.restart()

  await phone.write('نگار صالحی', 'label.chat_display_name')
  await phone.goOffline()
  await phone.tap('label.continue')
  await phone.see('errors.network.no_internet')
  await phone.goOnline()
  await phone.tap('label.try_again')

  // The application is closed while the photo is being uploaded.
  await phone.see('profile_onboarding.photo_optional')
  const { faults, received } = phone.services
  const part = '/file/api/parts/*'
  faults.order({ method: 'PUT', path: part, answer: 'silent' })
  await choosePicture(phone, 'profile_onboarding.choose_photo')
  await phone.tap('label.confirm_selection')
  await expect.poll(() => received.find('PUT', part)).toHaveLength(1)
  await phone.back()
  await phone.see('profile_onboarding.cancel_photo_title')
  await phone.restart()
  await choosePicture(phone, 'profile_onboarding.choose_photo')
  await phone.tap('label.confirm_selection')
  await phone.tap('label.continue')

  await phone.see('label.identity_information')
  await phone.tap('label.gender_female')
  await phone.write('۱۶۸', 'label.height_cm')
  await phone.back()
  await phone.see('label.unsaved_changes')
  await phone.back()
  await phone.tap('profile_onboarding.save_finish')
  await phone.tap('label.open_menu')
  await phone.see('نگار صالحی')
  const photo = phone.page.locator('img').first()
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(128)

  await phone.restart()
  await phone.tap('label.settings')
})

journey('a photo that was seen once is shown without a network', async ({ phone }) => {
  await signIn(phone, coach)
  const seePhoto = async () => {
    await phone.tap('label.open_menu')
    const photo = phone.page.locator('img').first()
    await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(128)
  }
  await seePhoto()
  await phone.goOffline()
  await phone.restart()
  await seePhoto()
})

journey('a change of language works at once and survives a restart', async ({ phone }) => {
  await signIn(phone, athlete)
  await phone.tap('label.settings')
  await phone.page.getByRole('button', { name: phone.words('label.language') }).tap()
  await phone.tap('language.english')
  await phone.see('Account management')
  await phone.page.getByRole('switch', { name: 'Notifications' }).tap()
  await phone.restart()
  await phone.tap('Settings')
  await phone.page.getByRole('switch', { name: 'Notifications', checked: false }).waitFor()
})
