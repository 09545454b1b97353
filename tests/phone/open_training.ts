import type { Phone } from './phone'

/** Leads from the home page to one of the athlete's programs. */
export async function openProgram(phone: Phone, name: string) {
  await openPlan(phone, name)
  await phone.see('workout.guided.choose_session')
}

/** Like `openProgram`, but also for a program that is not paid yet. */
export async function openPlan(phone: Phone, name: string) {
  await phone.tap('label.open_menu')
  await phone.tap('workout.member.personal_tools')
  await phone.tap('workout.member.assignments')
  await phone.page.getByRole('heading', { name }).tap()
}

/** Opens the first session of the program on screen, and confirms any warnings. */
export async function openSession(phone: Phone) {
  await phone.page
    .getByRole('button', { name: phone.words('workout.session.start') })
    .first()
    .tap()
  const confirm = phone.find('button', 'workout.execution.continue')
  const title = phone.find('heading', 'workout.session.title')
  await confirm.or(title).first().waitFor()
  if (await confirm.isVisible()) await confirm.tap()
  await title.waitFor()
}

/** Opens and starts the first session of the program on screen. */
export async function beginSession(phone: Phone) {
  await openSession(phone)
  await phone.tap('workout.session.start')
  await phone.see('workout.execution.prepare_group')
}

/** Does the next step of a workout, this many times: begins a group, confirms a stage, or skips a rest. */
export async function goOn(phone: Phone, times: number) {
  const [begin, confirm, skip] = [
    phone.find('button', 'workout.execution.start_group'),
    phone.find('button', 'workout.guided.done'),
    phone.find('button', 'workout.guided.skip_rest'),
  ] as const
  for (let time = 0; time < times; time++) await begin.or(confirm).or(skip).tap()
}
