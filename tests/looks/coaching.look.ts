/*
 * Leads to the coach's screens for programs, athletes and assignments, and to the samples with
 * their demo session. Nearly every way signs in and opens one of three pages through the same
 * helper, and longer ways extend shorter ones. Forms and dialogs are left open at their last step,
 * so nothing is assigned or cancelled. The demo screens differ mainly in how many steps of the
 * session are taken.
 */
import { coach } from '../../local_services/people/first_people'
import { firstCard, openCoaching } from '../phone/open_coaching'
import { goOn } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

/**
 * Heading of a program in the form and also of an assignment in the list, so both ways depend on
 * this exact text.
 */
const weekly = 'قدرت، سه روز در هفته'

const open = async (phone: Phone, page: 'programs' | 'athletes' | 'assignments') => {
  await signIn(phone, coach)
  await openCoaching(phone, page)
}

async function athletes(phone: Phone) {
  await open(phone, 'athletes')
  // The button appears with the loaded athletes, so waiting for it also waits for the list.
  await phone.find('button', 'workout.management.assign').first().waitFor()
}

async function form(phone: Phone) {
  await athletes(phone)
  await phone.find('button', 'workout.management.assign').first().tap()
  await phone.page.getByRole('heading', { name: weekly }).tap()
  await phone.see('workout.assign.period')
  // The review button has to be there as well, because coaching_assign_confirm taps it next.
  await phone.find('button', 'workout.assign.review').waitFor()
}

async function assignments(phone: Phone) {
  await open(phone, 'assignments')
  await firstCard(phone).waitFor()
}

async function assignment(phone: Phone) {
  await assignments(phone)
  await phone.page.getByRole('heading', { name: weekly }).tap()
  // This coach may run the sessions, so the button that cancels the assignment is in the menu.
  await phone.find('button', 'label.menu').waitFor()
}

/** Copies a program and changes the copy, without saving it. */
async function draft(phone: Phone) {
  await open(phone, 'programs')
  await phone.find('button', 'workout.builder.actions').first().tap()
  // The second argument is the role to look for, as this is an entry of a menu and not a button.
  await phone.tap('workout.program.copy_to_edit', 'menuitem')
  await phone.write('سنگین‌تر', 'workout.program.description')
  // Leaving with a change that is not saved brings up a question. Continuing later keeps the
  // draft, which the list then marks as unsaved.
  await phone.page.goBack()
  await phone.tap('label.continue_later')
  await phone.see('workout.program.unsaved')
}

async function samples(phone: Phone) {
  await open(phone, 'programs')
  await phone.tap('workout.samples.title')
  await phone.see('workout.samples.intro')
}

async function demo(phone: Phone) {
  await samples(phone)
  await phone.page.getByRole('button', { name: phone.words('workout.samples.mixed.title') }).tap()
  await phone.tap('workout.demo.open')
  await phone.find('button', 'workout.session.start').waitFor()
}

/**
 * Begins the demo and takes the given number of steps: 0 stays at the preparation, 1 reaches the
 * first stage, 2 the rest after it, and 8 the end.
 */
async function begunDemo(phone: Phone, steps: number) {
  await demo(phone)
  await phone.tap('workout.session.start')
  await phone.see('workout.demo.notice')
  // The notice has to be visible first, so that the steps are taken inside the session.
  await goOn(phone, steps)
}

export const screens: Screens = {
  coaching_programs: async (phone) => {
    await open(phone, 'programs')
    await firstCard(phone).waitFor()
  },
  coaching_program_menu: async (phone) => {
    await open(phone, 'programs')
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.find('menuitem', 'workout.management.assign').waitFor()
  },
  coaching_draft: draft,
  coaching_assign_draft: async (phone) => {
    await draft(phone)
    await phone.see('workout.program.draft')
    // The copy has to be activated before it can be assigned. Both menus are opened on the first
    // card, so this relies on the draft standing first in the list.
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.tap('workout.program.activate', 'menuitem')
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.tap('workout.management.assign', 'menuitem')
    // The change made in draft is still not saved, which is what this warning is about.
    await phone.see('workout.assign.unsaved_draft')
  },
  coaching_recipients: async (phone) => {
    await open(phone, 'programs')
    await phone.find('button', 'workout.builder.actions').first().tap()
    // Chosen by position, counted from 0, so this is the third entry. Another order of the menu
    // would lead elsewhere.
    await phone.page.getByRole('menuitem').nth(2).tap()
    await phone.see('workout.assignment.recipients_title')
  },
  coaching_athletes: athletes,
  coaching_athlete: async (phone) => {
    await athletes(phone)
    // Takes the first button in the main part of the page, so a button added above the athletes
    // would be tapped instead.
    await phone.page.getByRole('main').getByRole('button').nth(0).tap()
    await phone.see('workout.athlete.details')
  },
  coaching_assign: form,
  coaching_assign_confirm: async (phone) => {
    await form(phone)
    await phone.write('500000', 'workout.assign.amount')
    // Opens only the confirmation. The assignment itself would need one more tap.
    await phone.tap('workout.assign.review')
    await phone.see('workout.assign.confirm_title')
  },
  coaching_assignments: assignments,
  coaching_assignment: assignment,
  coaching_assignment_progress: async (phone) => {
    await assignment(phone)
    await phone.tap('workout.details.progress')
    await phone.see('workout.assignment.session_history')
  },
  coaching_assignment_cancel: async (phone) => {
    await assignment(phone)
    await phone.tap('label.menu')
    await phone.tap('workout.details.action.cancel', 'menuitem')
    // Stops at the explanation, so the assignment stays as it is.
    await phone.see('workout.cancel.explanation')
  },
  samples,
  samples_preview: async (phone) => {
    await samples(phone)
    await phone.page.getByRole('button', { name: phone.words('workout.samples.superset.title') }).tap()
    await phone.see('workout.samples.badge')
  },
  demo_start: demo,
  demo_prepare: (phone) => begunDemo(phone, 0),
  demo_stage: (phone) => begunDemo(phone, 1),
  demo_rest: (phone) => begunDemo(phone, 2),
  demo_paused: async (phone) => {
    // Pauses during the first stage, one step after the preparation.
    await begunDemo(phone, 1)
    await phone.tap('workout.assignment.pause')
    await phone.see('workout.guided.paused')
  },
  demo_done: async (phone) => {
    // Eight steps have to match the length of the mixed sample. A longer sample would not be
    // finished by then.
    await begunDemo(phone, 8)
    await phone.see('workout.guided.finished')
  },
}
