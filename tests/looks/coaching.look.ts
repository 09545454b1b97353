import { coach } from '../../local_services/people/first_people'
import { firstCard, openCoaching } from '../phone/open_coaching'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const weekly = 'قدرت، سه روز در هفته'

const open = async (phone: Phone, page: 'programs' | 'athletes' | 'assignments') => {
  await signIn(phone, coach)
  await openCoaching(phone, page)
}

async function athletes(phone: Phone) {
  await open(phone, 'athletes')
  await phone.find('button', 'workout.management.assign').first().waitFor()
}

async function form(phone: Phone) {
  await athletes(phone)
  await phone.find('button', 'workout.management.assign').first().tap()
  await phone.page.getByRole('heading', { name: weekly }).tap()
  await phone.see('workout.assign.period')
  await phone.find('button', 'workout.assign.review').waitFor()
}

async function assignments(phone: Phone) {
  await open(phone, 'assignments')
  await firstCard(phone).waitFor()
}

async function assignment(phone: Phone) {
  await assignments(phone)
  await phone.page.getByRole('heading', { name: weekly }).tap()
  // Who may record the sessions finds the way to end it in the menu.
  await phone.find('button', 'label.menu').waitFor()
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
  coaching_recipients: async (phone) => {
    await open(phone, 'programs')
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.page.getByRole('menuitem').nth(2).tap()
    await phone.see('workout.assignment.recipients_title')
  },
  coaching_athletes: athletes,
  coaching_athlete: async (phone) => {
    await athletes(phone)
    await phone.page.getByRole('main').getByRole('button').nth(0).tap()
    await phone.see('workout.athlete.details')
  },
  coaching_assign: form,
  coaching_assign_confirm: async (phone) => {
    await form(phone)
    await phone.write('500000', 'workout.assign.amount')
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
    await phone.see('workout.cancel.explanation')
  },
}
