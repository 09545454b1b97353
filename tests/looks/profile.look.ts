/*
 * Shows the onboarding of a new person, the coach's own profile, the profile of a friend with its
 * media, and the settings. The helpers build on one another: a look first runs the helper that
 * reaches its starting page and then adds its own taps. fromProfile makes such a look from a tile
 * and the words that appear behind it. Most flows end by waiting for something on the page, so
 * that the look is not taken halfway.
 */
import { coach } from '../../local_services/people/first_people'
import { choosePicture } from '../phone/choose_picture'
import { openFriendsProfile, openOwnProfile } from '../phone/open_profiles'
import { openSecurity, tapTile } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { sendPicture, sendVoice } from '../phone/send_media'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function settings(phone: Phone) {
  await signIn(phone, coach)
  await phone.tap('label.settings')
}

/**
 * Proves a number instead of calling signIn, because the flow has to stop inside the onboarding.
 * The name must be written before continuing, as the photo step comes after it.
 */
async function onboardingPhoto(phone: Phone) {
  await phone.open()
  await proveNumber(phone, { mobile: '+989121112233' })
  await phone.write('نگار صالحی', 'label.chat_display_name')
  await phone.tap('label.continue')
  await phone.see('profile_onboarding.photo_optional')
}

async function ownProfile(phone: Phone) {
  await signIn(phone, coach)
  await openOwnProfile(phone)
}

async function peerProfile(phone: Phone) {
  await signIn(phone, coach)
  // The message comes before openFriendsProfile, so that a chat with the friend exists by the time
  // the profile is looked for.
  phone.services.residents.say(coach.id, 'سلام')
  await openFriendsProfile(phone)
}

async function mediaOfFriend(phone: Phone) {
  await signIn(phone, coach)
  // Four pictures are sent one after another, and the third has a lifetime of 60 seconds.
  // profile_picture relies on this count.
  for (const ttlSeconds of [undefined, undefined, 60, undefined])
    await sendPicture(phone, coach, { ttlSeconds })
  sendVoice(phone, coach)
  await openFriendsProfile(phone)
  // Downloads three items and waits after each tap until its button has gone. nth counts from
  // zero, so with left at 3 the wait ends when there is no fourth button, which means that at most
  // three remain; the last round leaves at most one. Without the wait, the next tap on the first
  // button could hit the one just tapped.
  for (const left of [3, 2, 1]) {
    const downloads = phone.find('button', 'label.download')
    await downloads.first().tap()
    await downloads.nth(left).waitFor({ state: 'detached' })
  }
}

/**
 * Returns a look instead of running one, so the result can be listed in screens or called as a
 * step, as profile_privacy does with information.
 */
const fromProfile = (tile: string, words: string) => async (phone: Phone) => {
  await ownProfile(phone)
  await tapTile(phone, tile)
  await phone.see(words)
}

const information = fromProfile('label.additional_information', 'label.identity_information')

export const screens: Screens = {
  onboarding_photo: onboardingPhoto,
  onboarding_crop: async (phone) => {
    await onboardingPhoto(phone)
    await choosePicture(phone, 'profile_onboarding.choose_photo')
    await phone.find('button', 'label.confirm_selection').waitFor()
  },
  onboarding_photo_on_its_way: async (phone) => {
    await onboardingPhoto(phone)
    // Has to be in place before the selection is confirmed, since the upload could otherwise
    // finish before the progress bar is seen.
    phone.services.faults.order({ method: 'PUT', path: '/file/api/parts/*', answer: 'silent' })
    await choosePicture(phone, 'profile_onboarding.choose_photo')
    await phone.tap('label.confirm_selection')
    await phone.page.getByRole('progressbar').first().waitFor()
  },
  onboarding_information: async (phone) => {
    await onboardingPhoto(phone)
    await phone.tap('profile_onboarding.skip')
    await phone.see('label.identity_information')
  },
  profile: ownProfile,
  profile_menu: async (phone) => {
    await ownProfile(phone)
    await phone.tap('label.menu')
    await phone.see('profile.delete_photo')
  },
  profile_user_name: fromProfile('label.username', 'label.username_description'),
  profile_information: information,
  profile_privacy: async (phone) => {
    await information(phone)
    await phone.tap('profile_privacy.title')
    await phone.see('profile_privacy.explanation')
  },
  profile_peer: peerProfile,
  profile_peer_menu: async (phone) => {
    await peerProfile(phone)
    await phone.tap('label.menu')
    await phone.see('label.block')
  },
  profile_media: mediaOfFriend,
  profile_picture: async (phone) => {
    await mediaOfFriend(phone)
    await phone.find('button', 'label.image').first().tap()
    // The counter is written in the digits of the phone's language, and its 4 comes from the four
    // pictures of mediaOfFriend.
    await phone.see(phone.language === 'fa' ? '۱ / ۴' : '1 / 4')
  },
  profile_voices: async (phone) => {
    await mediaOfFriend(phone)
    await phone.tap('label.voice', 'tab')
    // This download button belongs to the voice tab; the downloads in mediaOfFriend took place
    // before that tab was opened.
    await phone.tap('label.download')
    await phone.find('button', 'label.play_voice').waitFor()
  },
  // Blocks the friend first, because the list of blocked users would otherwise have nobody to
  // unblock. The wait for label.user_blocked makes sure that the block went through before the
  // phone leaves the profile.
  blocked_users: async (phone) => {
    await peerProfile(phone)
    await phone.tap('label.menu')
    await phone.tap('label.block', 'menuitem')
    await phone.see('label.user_blocked')
    await phone.back()
    await openSecurity(phone)
    await tapTile(phone, 'label.blocked_users')
    await phone.see('label.unblock')
  },
  onboarding_name: async (phone) => {
    await phone.open()
    // Stops one step earlier than onboardingPhoto, while the name is still empty.
    await proveNumber(phone, { mobile: '+989121112233' })
    await phone.see('profile_onboarding.name')
  },
  settings,
  // Browsers that a test controls deny the permission at once.
  settings_notifications_refused: async (phone) => {
    await settings(phone)
    await phone.tap('notifications.title', 'switch')
    await phone.see('settings.notifications_permission_denied')
  },
  settings_language: async (phone) => {
    await settings(phone)
    await phone.page.getByRole('button', { name: phone.words('label.language') }).tap()
    await phone.see('label.select_language')
  },
}
