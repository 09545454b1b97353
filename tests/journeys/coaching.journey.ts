import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { beginAssigning, confirmAssigning, fillInTerms } from '../phone/assign_program'
import { holdAnswer } from '../phone/hold_answer'
import { firstCard, openCoaching } from '../phone/open_coaching'
import { beginSession, goOn, openProgram } from '../phone/open_training'
import { journeyAtHome } from './journey'

const program = 'تمرین خانگی بدون وسیله'

journeyAtHome(
  'a coach assigns a program only once, although the answer is lost, and the athlete trains with it',
  async ({ takePhone, services }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await openCoaching(phone, 'athletes')
    await beginAssigning(phone, program)
    await fillInTerms(phone, '0')
    phone.expectError('/assignments')
    services.services.faults.order({ method: 'POST', path: '*/Workouts/assignments', answer: 'lost' })
    await confirmAssigning(phone)
    await phone.see('workout.details.start_date')

    const other = await takePhone({ of: athlete })
    await other.open()
    // Fails if there are two programs of this name.
    await openProgram(other, program)
    await beginSession(other)
    await goOn(other, 2)
  },
)

journeyAtHome('a coach finishes the demo of a sample program, and restarts it', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  await openCoaching(phone, 'programs')
  await phone.tap('workout.samples.title')
  await phone.page.getByRole('button', { name: phone.words('workout.samples.superset.title') }).tap()
  await phone.tap('workout.demo.open')
  await phone.tap('workout.session.start')
  // Begins the group, and does three rounds of two movements, with a rest between the rounds.
  await goOn(phone, 1 + 3 * 2 + 2)
  await phone.see('workout.guided.finished')
  await phone.find('button', 'workout.demo.restart').last().tap()
  await phone.find('button', 'workout.session.start').waitFor()
  await phone.tap('workout.demo.exit')
  await phone.see('workout.samples.badge')
})

journeyAtHome(
  'a coach can go on while a program is loading, and its preview does not open over what they have gone on to',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await openCoaching(phone, 'programs')
    const showProgram = await holdAnswer(phone, /programs\/[\w-]+$/)
    await firstCard(phone).tap()
    await phone.tap('workout.program.archived')
    await phone.tap('workout.program.current')
    const menus = phone.find('button', 'workout.builder.actions')
    const areFree = () => Promise.all([0, 1].map((index) => menus.nth(index).isEnabled()))
    await expect.poll(areFree).toEqual([false, true])
    await menus.nth(1).tap()
    await showProgram()
    await phone.find('menuitem', 'workout.program.archive').waitFor()
    await phone.back()
    await phone.back()

    await openCoaching(phone, 'athletes')
    await phone.find('button', 'workout.management.assign').last().tap()
    const showOther = await holdAnswer(phone, /programs\/[\w-]+$/)
    await phone.find('button', 'workout.preview.action').first().tap()
    await phone.page.getByRole('heading', { name: program }).tap()
    await phone.see('workout.assign.period')
    await showOther()
    await phone.tap('workout.assign.review')
  },
)
