/*
 * Shows the guide at several places of the application, and the page from which it can be read
 * again. Most ways turn the guide on, sign in and wait for its first hint on the home page, then
 * follow it or move to another page that has hints of its own.
 */
import { coach } from '../../local_services/people/first_people'
import { openSecurity } from '../phone/open_security'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function followGuide(phone: Phone) {
  // Comes before signing in, so that the guide is already on when the home page opens.
  await phone.showGuide()
  await signIn(phone, coach)
  await phone.see('guide.target.home.tabs')
}

export const screens: Screens = {
  guide: followGuide,
  guide_menu: async (phone) => {
    await followGuide(phone)
    await phone.tap('label.next')
    await phone.see('guide.target.home.menu')
  },
  guide_chats: async (phone) => {
    await followGuide(phone)
    // Fills the inbox before the chats are opened, so that the hints appear over a full list.
    phone.services.residents.fillInbox(coach.id, { people: 40, messages: 90 })
    await phone.tap('label.chats')
    await phone.see('guide.target.chats.create')
    await phone.tap('label.next')
    await phone.see('guide.target.chats.connection')
  },
  guide_center: async (phone) => {
    // Does not turn the guide on, so no hint covers the way through the settings.
    await signIn(phone, coach)
    await phone.tap('label.settings')
    await phone.tap('guide.center_title')
    await phone.see('guide.home.title')
  },
  guide_large: async (phone) => {
    // Doubles the root font size, for example from 16 to 32 pixels, as for a user who needs large
    // text. The script only affects documents loaded later, so it has to be added before
    // followGuide opens the application.
    await phone.page.context().addInitScript(() => {
      addEventListener('DOMContentLoaded', () => {
        document.documentElement.style.fontSize = '200%'
      })
    })
    await followGuide(phone)
    await phone.tap('label.explore')
    await phone.see('guide.target.explore.filters')
  },
  guide_security: async (phone) => {
    await followGuide(phone)
    await openSecurity(phone)
    await phone.see('guide.target.security.twoFactor')
  },
}
