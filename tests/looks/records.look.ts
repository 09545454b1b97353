/*
 * Shows the body measurements and the strength records, as the athlete sees them and as the coach
 * does. open signs in as the athlete and goes to one of the two pages, while ofAthlete signs in as
 * the coach and takes the way through the athletes menu. The looks then open a form, a guide, a
 * chart or a history and wait for words that belong to it.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { openRecords } from '../phone/open_records'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function open(phone: Phone, page: 'measurements' | 'one_rep_max') {
  await signIn(phone, athlete)
  await openRecords(phone, page)
}

/**
 * The coach has to choose an athlete before there are measurements to show, so this helper ends at
 * a page without records.
 */
async function ofAthlete(phone: Phone) {
  await signIn(phone, coach)
  await openRecords(phone, 'measurements', 'dashboard.athletes_menu')
}

export const screens: Screens = {
  measurements: async (phone) => {
    await open(phone, 'measurements')
    // Relies on the athlete having at least one measurement. The first level 3 heading is tapped
    // to open it, and the delete button tells that its details are on show.
    await phone.page.getByRole('heading', { level: 3 }).first().tap()
    await phone.see('workout.measurements.delete')
  },
  measurements_form: async (phone) => {
    await open(phone, 'measurements')
    await phone.tap('workout.measurements.add')
    await phone.see('workout.measurements.optional_hint')
  },
  measurements_guide: async (phone) => {
    await open(phone, 'measurements')
    await phone.tap('workout.measurements.guide_title')
    await phone.see('workout.measurements.guide_general')
  },
  measurements_progress: async (phone) => {
    await open(phone, 'measurements')
    await phone.tap('workout.progress.title')
    await phone.see('workout.progress.percent')
  },
  measurements_coach: async (phone) => {
    await ofAthlete(phone)
    await phone.see('workout.records.choose_athlete')
  },
  athlete_picker: async (phone) => {
    await ofAthlete(phone)
    await phone.tap('workout.assign.athlete')
    // This is the name of a person in the list, not a key, so it reads the same in both languages.
    await phone.see('سارا مرادی')
  },
  strength: async (phone) => {
    await open(phone, 'one_rep_max')
    await phone.see('workout.one_rep_max.add')
  },
  strength_form: async (phone) => {
    await open(phone, 'one_rep_max')
    // There may be several add buttons on the page, so the first is taken; a tap on a locator that
    // matches more than one element would fail.
    await phone.find('button', 'workout.one_rep_max.add').first().tap()
    await phone.see('workout.one_rep_max.kilograms')
  },
  strength_history: async (phone) => {
    await open(phone, 'one_rep_max')
    await phone.find('button', 'workout.member.history').first().tap()
    await phone.see('workout.one_rep_max.source_athlete')
  },
}
