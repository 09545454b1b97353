/*
 * Follows a coach who writes a training program, from its details to the final check. The helpers
 * form a chain: details begins the program, sessions fills in the details, and sets adds a session
 * with one exercise. A look picks the link of the chain it needs and goes on from there, so a
 * change to an early helper moves the later looks too.
 */
import { coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import { addSession, addSet, beginProgram, writeDetails } from '../phone/write_program'
import type { Screens } from './look'

async function details(phone: Phone) {
  await signIn(phone, coach)
  await beginProgram(phone)
}

async function sessions(phone: Phone) {
  await details(phone)
  await writeDetails(phone, 'قدرتی — دوره اول')
}

async function sets(phone: Phone) {
  await sessions(phone)
  await addSession(phone, 'بالاتنه')
  await addSet(phone, 'پرس سینه هالتر')
}

export const screens: Screens = {
  editor_details: details,
  editor_empty: sessions,
  editor_sets: sets,
  async editor_groups(phone) {
    await sets(phone)
    await phone.tap('workout.builder.return_to_groups')
  },
  async editor_row(phone) {
    await sets(phone)
    // The pattern matches a part of the button's name, so more than one button may fit; last picks
    // the one furthest down the page.
    await phone.page
      .getByRole('button', { name: /پرس سینه هالتر/ })
      .last()
      .tap()
    await phone.find('button', 'workout.set.advanced_intensity').waitFor()
  },
  async editor_rest(phone) {
    await sets(phone)
    await phone.page.getByRole('button', { name: phone.words('workout.block.rest_rounds') }).tap()
    await phone.find('button', 'workout.duration.reset').waitFor()
  },
  async editor_review(phone) {
    await sets(phone)
    // The editor is left level by level, from the sets to the groups, the sections and the
    // sessions. The order of the taps matters, because the button for the next level belongs to
    // the page that the previous tap opens.
    await phone.tap('workout.builder.return_to_groups')
    await phone.tap('workout.builder.return_to_sections')
    await phone.tap('workout.builder.return_to_sessions')
    await phone.tap('label.next')
    await phone.see('workout.editor.title_2')
  },
}
