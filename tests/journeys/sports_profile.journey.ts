import { athlete, coach } from '../../local_services/people/first_people'
import { tapTile } from '../phone/open_security'
import { openSportsProfile } from '../phone/open_sports_profile'
import { journeyAtHome } from './journey'

journeyAtHome('a coach writes a sports profile, and hides a part from others', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_settings')
  await phone.write('Slowly, but surely', 'label.headline')
  await phone.tap('label.add_item')
  await phone.write('Coach of the year', 'label.entry_title')
  await phone.tap('label.save')
  await phone.see('Coach of the year')
  await phone.back()
  await phone.see('label.unsaved_changes')
  await phone.tap('label.save')
  await phone.see('label.workspace_settings_saved')

  await openSportsProfile(phone)
  await phone.see('Slowly, but surely')
  await phone.see('Coach of the year')
  await phone.tap('sports.privacy.title')
  await phone.find('switch', 'sports.privacy.relationshipStatisticsRestricted').tap()
  await phone.back()
  await phone.tap('label.save')
  await phone.see('sports.profile.statistics')

  // Her own athlete still sees everything, and can rate her.
  const other = await takePhone({ of: athlete, language: 'en', brightness: 'dark' })
  await other.open()
  await openSportsProfile(other)
  await tapTile(other, coach.name)
  await other.see('Slowly, but surely')
  await other.tap('label.rate_relationship')
  await other.tap('5 / 5')
  await other.tap('label.save')
  await other.see('sports.rating.insufficient')
})
