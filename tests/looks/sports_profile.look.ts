/*
 * Shows the sports profile from the side of the coach and of the athlete, the settings of a
 * workspace, and the requests between the two. ownProfile and settings take the person as a
 * parameter, so the same path serves both roles. The looks of a relationship start at the
 * athlete's profile, where a tile with the coach's name leads to it.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { tapTile } from '../phone/open_security'
import { openRequests, openSportsProfile } from '../phone/open_sports_profile'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const ownProfile = async (phone: Phone, person: { mobile: string }) => {
  await signIn(phone, person)
  await openSportsProfile(phone)
}

/**
 * Waits for label.basic_info, so that looks which go on from here, such as sports_honour, find the
 * settings already loaded.
 */
const settings = async (phone: Phone, person: { mobile: string }) => {
  await signIn(phone, person)
  await phone.tap('label.open_menu')
  await phone.tap('label.workspace_settings')
  await phone.see('label.basic_info')
}

export const screens: Screens = {
  sports_profile: (phone) => ownProfile(phone, coach),
  sports_profile_of_coach: async (phone) => {
    await ownProfile(phone, athlete)
    await tapTile(phone, coach.name)
    await phone.see('label.end_relationship')
  },
  sports_profile_end: async (phone) => {
    await ownProfile(phone, athlete)
    await tapTile(phone, coach.name)
    // Shows the same page as sports_profile_of_coach, moved down to its lower part. Scrolling
    // waits for the button to exist, so no other wait is needed.
    await phone.find('button', 'label.rate_relationship').scrollIntoViewIfNeeded()
  },
  sports_rating: async (phone) => {
    await ownProfile(phone, athlete)
    await tapTile(phone, coach.name)
    await phone.tap('label.rate_relationship')
    // The button just tapped carries the same words as the page it opens. Asking for the heading
    // makes sure that the new page is there, where the words alone could match the old button.
    await phone.find('heading', 'label.rate_relationship').waitFor()
  },
  sports_report: async (phone) => {
    await ownProfile(phone, athlete)
    await tapTile(phone, coach.name)
    await phone.tap('label.menu')
    // The role keeps the tap on the menu entry, and the wait for a heading with the same words
    // then tells the opened page from that entry.
    await phone.tap('help.reportSports', 'menuitem')
    await phone.find('heading', 'help.reportSports').waitFor()
  },
  sports_history: async (phone) => {
    await ownProfile(phone, coach)
    await tapTile(phone, 'sports.history.active_athletes')
    await phone.see('sports.history.visibility')
    // The athlete's name comes from the loaded list, so waiting for it as well keeps the look from
    // being taken while the list is empty.
    await phone.see(athlete.name)
  },
  sports_privacy: async (phone) => {
    await ownProfile(phone, coach)
    await phone.tap('sports.privacy.title')
    await phone.see('sports.privacy.headlineRestricted')
  },
  sports_settings: (phone) => settings(phone, coach),
  sports_honour: async (phone) => {
    await settings(phone, coach)
    await phone.tap('label.add_item')
    await phone.find('textbox', 'label.entry_title').waitFor()
  },
  sports_settings_of_athlete: (phone) => settings(phone, athlete),
  requests: async (phone) => {
    await signIn(phone, athlete)
    await openRequests(phone)
    await phone.find('button', 'label.accept').waitFor()
  },
  request_blocked: async (phone) => {
    await signIn(phone, athlete)
    await openRequests(phone)
    // The tap does not lead to an accepted request here: the flow ends at the title that explains
    // why accepting is blocked.
    await phone.tap('label.accept')
    await phone.see('sports.relationship.acceptance_blocked_title')
  },
}
