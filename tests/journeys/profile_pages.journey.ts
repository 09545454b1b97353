import { expect } from 'vitest'
import { coach, friend } from '../../local_services/people/first_people'
import { choosePicture } from '../phone/choose_picture'
import { openFriendsProfile, openOwnProfile } from '../phone/open_profiles'
import { tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { sendPicture, sendVoice } from '../phone/send_media'
import { swipe } from '../phone/swipe'
import { journeyAtHome } from './journey'

async function addPhoto(phone: Phone) {
  await choosePicture(phone, 'profile_onboarding.choose_photo')
  await phone.tap('label.confirm_selection')
}

journeyAtHome('a user changes their own profile while the network comes and goes', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  const { faults, received } = phone.services
  const gallery = (method: string, path = '') =>
    received.find(method, `/chat/api/profile/gallery${path}`).map(({ status }) => status)
  await phone.open()
  await openOwnProfile(phone)
  await phone.goOffline()
  await addPhoto(phone)
  await phone.see('errors.network.no_internet')
  await phone.goOnline()
  phone.expectError('/profile')
  // The service gets the photo, but its answers are lost for a while.
  faults.order({ method: 'POST', path: '/chat/api/profile/gallery', answer: 'lost', times: 2 })
  faults.order({ method: 'POST', path: '*/public/profiles/batch', answer: 'lost', times: 2 })
  await addPhoto(phone)
  await phone.see('errors.network.unanswered')
  await expect.poll(() => phone.page.locator('main img').count()).toBe(2)
  await phone.tap('label.menu')
  await phone.tap('profile.delete_photo', 'menuitem')
  await expect.poll(() => gallery('DELETE', '/*')).toEqual([204])

  await tapTile(phone, 'label.username')
  await phone.write('arash', 'label.username')
  await phone.see('label.username_unavailable')
  await phone.write('niloo7', 'label.username')
  await phone.see('label.username_available')
  await phone.back()
  await phone.see('label.unsaved_changes')
  await phone.back()
  // At first, the service says that somebody else has just taken the name.
  const taken = { status: 409, body: { code: 'chat.username.taken' } }
  faults.order({ method: 'PUT', path: '/chat/api/profile/username', answer: taken })
  await phone.tap('label.save')
  await phone.see('errors.user_name_taken')
  await phone.tap('label.save')
  await phone.see('@niloo7')

  await tapTile(phone, 'label.additional_information')
  await phone.write('۰۰۱۳۵۴۲۴۱۰', 'financial.national_id')
  await phone.tap('label.save')
  await phone.see('financial.invalid_national_id')
  await phone.write('۰۰۱۳۵۴۲۴۱۹', 'financial.national_id')
  await phone.back()
  await phone.tap('label.save')
  await phone.see('info.profile_saved')
  await phone.see('financial.identity_hint')
  await phone.back()
  await phone.see('@niloo7')
})

journeyAtHome(
  'a user opens the profile of a friend from the chat, and blocks and unblocks them',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach })
    const { residents } = phone.services
    await phone.open()
    await sendPicture(phone, coach)
    await openFriendsProfile(phone)
    // Even the first tap after a quick swipe has to work.
    await swipe(phone, { x: 60, y: 850 }, { x: 340, y: 850 })
    await phone.find('tabpanel', 'label.videos').waitFor()
    await phone.tap('label.photos', 'tab')
    await phone.tap('label.download')
    await phone.tap('label.image')
    // Waits until the picture covers the page below, which has a menu.
    await phone.find('button', 'label.menu').waitFor({ state: 'detached' })
    await phone.back()
    await phone.tap('label.menu')
    await phone.tap('help.reportProfile', 'menuitem')
    await tapTile(phone, 'help.chooseReason')
    await phone.tap('help.value.Spam', 'option')
    await phone.write('همیشه همین پیام', 'help.optionalDescription')
    await phone.back()
    await phone.find('button', 'label.continue_editing').last().tap()
    await phone.tap('label.submit')
    await phone.see('help.sent')
    expect(phone.services.received.find('POST', '*/Help/reports')).toMatchObject([
      { body: { type: 'PersonalProfile', reason: 'Spam', targetUserId: friend.id }, status: 204 },
    ])
    await phone.tap('label.menu')
    await phone.tap('label.block', 'menuitem')
    // The chat is in front again.
    await phone.see('label.user_blocked')
    await tapTile(phone, friend.name)
    await phone.tap('label.menu')
    await phone.tap('label.unblock', 'menuitem')
    await phone.see('label.user_unblocked')

    await tapTile(phone, friend.name)
    await phone.see('label.show_messaging_page')
    // The browser could take this swipe for "back".
    await swipe(phone, { x: 60, y: 600 }, { x: 340, y: 600 })
    residents.block(coach.id, true)
    await phone.see('label.profile_unavailable')
  },
)

journeyAtHome(
  'each kind of media keeps its own scroll position while another one is shown',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    for (let sent = 0; sent < 24; sent++) {
      await sendPicture(phone, coach)
      sendVoice(phone, coach)
    }
    await openFriendsProfile(phone)
    const scrolled = () => phone.page.locator('main:not([inert] *) > div').evaluate((view) => view.scrollTop)
    const downloads = phone.find('button', 'label.download')
    await expect.poll(() => downloads.count()).toBeGreaterThan(3)
    await phone.page.mouse.move(200, 700)
    const scrollOn = async () => {
      await phone.page.mouse.wheel(0, 1000)
      return scrolled()
    }
    await expect.poll(scrollOn).toBeGreaterThan(900)
    await phone.settle()
    const left = await scrolled()
    await phone.tap('label.voice', 'tab')
    await phone.settle()
    expect(await scrolled()).toBeLessThan(left)
    await phone.tap('label.photos', 'tab')
    await phone.settle()
    expect(await scrolled()).toBe(left)
  },
)
