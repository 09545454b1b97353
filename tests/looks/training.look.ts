/*
 * Shows the home pages of athlete and coach, the athlete's plans, and a training session from its
 * start to its report. The helpers program, session and rest each continue from the one before, so
 * a look inside a session passes through sign-in, program and start. goOn then moves the session
 * forward by a number that fits the order of its stages. A change to the stages of that program
 * shifts what these looks show.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { beginSession, goOn, openPlan, openProgram, openSession } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function program(phone: Phone) {
  await signIn(phone, athlete)
  await openProgram(phone, 'قدرت، سه روز در هفته')
}

async function session(phone: Phone) {
  await program(phone)
  await beginSession(phone)
}

async function rest(phone: Phone) {
  await session(phone)
  // Counted from the start of the session: 3 reaches a rest, 6 the preparation of the next group
  // and 9 a set of the bench press.
  await goOn(phone, 3)
  await phone.see('workout.focus.breathe')
}

export const screens: Screens = {
  home_athlete: async (phone) => {
    await signIn(phone, athlete)
    await phone.see('workout.dashboard.progress')
  },
  home_free_day: async (phone) => {
    await signIn(phone, athlete)
    // 86,400,000 milliseconds are 24 hours, so the phone lands on the next day, for which nothing
    // is planned. The restart has to follow, so that the app loads its home again with the new
    // date.
    await phone.setClock(Date.now() + 86_400_000)
    await phone.restart()
    await phone.see('workout.member.today_empty')
  },
  home_coach: async (phone) => {
    await signIn(phone, coach)
    await phone.see('workout.dashboard.follow_up')
  },
  home_activity: async (phone) => {
    await signIn(phone, coach)
    // Opens the entry about expiring programs; the button for assigning the next one appears after
    // that.
    await phone.page.getByText(phone.words('workout.dashboard.expiring')).tap()
    await phone.see('workout.dashboard.assign_next')
  },
  home_failed: async (phone) => {
    const answer = { status: 503 }
    // Ordered before signing in, because home asks for the summary right away. The high number of
    // times covers repeated requests, so a retry does not replace the failure with real data.
    phone.services.faults.order({ method: 'GET', path: '*/member-dashboard/summary', times: 99, answer })
    await signIn(phone, athlete)
    await phone.see('workout.member.load_failed')
  },
  home_drawer: async (phone) => {
    await signIn(phone, coach)
    await phone.tap('label.open_menu')
    await phone.tap('workout.dashboard.workout_menu')
    // The athletes menu lies inside the workout menu, so the outer one is opened first.
    await phone.tap('workout.dashboard.athletes_menu')
    await phone.see('workout.management.assignments')
  },
  training_plans: async (phone) => {
    await signIn(phone, athlete)
    await phone.tap('label.open_menu')
    await phone.tap('workout.member.personal_tools')
    await phone.tap('workout.member.assignments')
    await phone.see('چرخش بالاتنه و پایین‌تنه')
  },
  training_program: program,
  training_unpaid: async (phone) => {
    await signIn(phone, athlete)
    await openPlan(phone, 'چرخش بالاتنه و پایین‌تنه')
    await phone.see('workout.assignment.sessions_after_payment')
    // The amount is written in Latin or in Persian digits, depending on the language, and the
    // pattern accepts both. It must follow the price of this plan.
    await phone.page.getByText(/450,000|۴۵۰٬۰۰۰/).waitFor()
  },
  training_session: async (phone) => {
    await program(phone)
    await phone.find('button', 'workout.session.show_details').first().tap()
    await phone.see('workout.preview.title')
  },
  training_history: async (phone) => {
    await program(phone)
    await phone.tap('workout.assignment.session_history')
    await phone.see('workout.report.recorded_by')
  },
  training_start: async (phone) => {
    await program(phone)
    // Goes as far as opening the session, while training_prepare also begins it.
    await openSession(phone)
  },
  training_prepare: session,
  training_stage: async (phone) => {
    await session(phone)
    // Goes past the warm-up, to a set whose load depends on the athlete's strength.
    await goOn(phone, 9)
    await phone.see('پرس سینه هالتر')
  },
  training_next_group: async (phone) => {
    await session(phone)
    await goOn(phone, 6)
    await phone.see('workout.execution.prepare_group')
  },
  training_rest: rest,
  training_paused: async (phone) => {
    await rest(phone)
    await phone.tap('workout.assignment.pause')
    await phone.see('workout.guided.paused')
  },
  training_finished: async (phone) => {
    await rest(phone)
    // The session is still at a rest, so completing it leads to a second question about finishing
    // it incomplete. The wait for the synced state keeps the look from showing a report that is
    // still being sent.
    await phone.tap('workout.session.complete')
    await phone.tap('workout.execution.finish_incomplete')
    await phone.see('workout.sync.synced')
  },
}
