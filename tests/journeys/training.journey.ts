import { expect } from 'vitest'
import { athlete, coach } from '../../local_services/people/first_people'
import { TestClient } from '../../local_services/test_client'
import { makeNewKey } from '../phone/make_new_key'
import { openAccountManagement } from '../phone/open_account_management'
import { tapTile } from '../phone/open_security'
import { beginSession, goOn, openProgram } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import type { ServedClient } from '../phone/serve_client'
import { proveNumber } from '../phone/sign_in'
import { journeyAtHome } from './journey'

/** Assigns one session: two movements in turn, twice, with a rest in between. Returns the assignment's id. */
function assign({ services }: ServedClient, name: string): string {
  const assignment = services.training.grow({ weeks: 1, sessionsPerWeek: 1, rows: 2, rounds: 2 })
  assignment.name = name
  // No rest may end by itself during the test, not even on a slow machine.
  for (const { blocks } of assignment.sessions.flatMap(({ sections }) => sections)) {
    for (const block of blocks) block.restAfterRoundSeconds = 3600
  }
  return assignment.id
}

/** Returns the finished workouts of the assignment, as the coach gets them. */
async function seenByCoach(services: ServedClient, assignmentId: string) {
  const client = new TestClient(services)
  await client.verify(coach.mobile)
  const path = `/fitness/api/v1/Workouts/assignments/${assignmentId}/sessions/page?pageSize=20`
  const { body } = await client.request('GET', path)
  return body.items
}

async function finish(phone: Phone, how: 'complete' | 'incomplete') {
  await phone.tap('workout.session.complete')
  await phone.tap(`workout.execution.finish_${how}`)
  await phone.see('workout.guided.overview')
}

journeyAtHome('an athlete trains, and the coach sees the result', async ({ takePhone, services }) => {
  const id = assign(services, 'صبح')
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await openProgram(phone, 'صبح')
  await beginSession(phone)
  await goOn(phone, 3)
  await phone.see('workout.focus.breathe')
  await phone.tap('workout.assignment.pause')
  await phone.see('workout.guided.paused')
  await phone.find('button', 'workout.assignment.resume').last().tap()
  await phone.tap('workout.focus.extend')
  await goOn(phone, 3)
  await phone.see('workout.guided.all_done')
  await phone.find('button', 'workout.session.complete').tap()
  await phone.write('سبک بود', 'workout.report.notes')
  await phone.tap('workout.execution.finish_complete')
  await phone.see('workout.sync.synced')
  expect(await seenByCoach(services, id)).toMatchObject([
    { status: 'Completed', completedStages: 4, totalStages: 4, notes: 'سبک بود' },
  ])
  await phone.tap('workout.execution.back_to_dashboard')
  await phone.find('button', 'label.open_menu').waitFor()
})

journeyAtHome(
  'a workout without a network loses nothing, and its result arrives once',
  async ({ takePhone, services }) => {
    const id = assign(services, 'باشگاه')
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openProgram(phone, 'باشگاه')
    await phone.goOffline()
    await beginSession(phone)
    await goOn(phone, 3)
    await phone.see('workout.focus.breathe')

    await phone.restart()
    await openProgram(phone, 'باشگاه')
    await phone.page.getByRole('button', { name: phone.words('workout.execution.continue') }).tap()
    await phone.see('workout.execution.warning.supervision_unverified')
    await phone.tap('workout.execution.continue')
    await phone.see('workout.focus.breathe')
    await goOn(phone, 2)
    await finish(phone, 'incomplete')
    await phone.see('workout.sync.pending')

    phone.expectError('/reports/')
    services.services.faults.order({ method: 'PUT', path: '*/reports/*', answer: 'lost' })
    await phone.goOnline()
    await phone.see('workout.sync.synced')
    expect(await seenByCoach(services, id)).toMatchObject([{ status: 'Incomplete', completedStages: 3 }])
  },
)

journeyAtHome('the same session on two phones counts twice', async ({ takePhone, services }) => {
  const id = assign(services, 'دو گوشی')
  const mine = await takePhone({ of: athlete })
  const other = await takePhone()
  await mine.open()
  await other.open()
  await proveNumber(other, athlete)
  // There is no backup of the key.
  await makeNewKey(other, 'green horse 8')
  for (const phone of [mine, other]) {
    await openProgram(phone, 'دو گوشی')
    await phone.goOffline()
    await beginSession(phone)
    await goOn(phone, 2)
    await finish(phone, 'incomplete')
  }
  for (const phone of [mine, other]) {
    await phone.goOnline()
    await phone.see('workout.sync.synced')
  }
  const runs = await seenByCoach(services, id)
  expect(runs).toMatchObject([{ executionOrdinal: 2 }, { executionOrdinal: 1 }])
})

journeyAtHome(
  'a user who signs out with unsent results is warned, and they are sent after the next sign-in',
  async ({ takePhone, services }) => {
    const id = assign(services, 'خداحافظی')
    const phone = await takePhone({ of: athlete })
    await phone.open()
    await openProgram(phone, 'خداحافظی')
    phone.expectError('/reports/')
    services.services.faults.order({ method: 'PUT', path: '*/reports/*', times: 99, answer: 'refused' })
    await beginSession(phone)
    await goOn(phone, 2)
    await finish(phone, 'incomplete')
    await phone.see('workout.sync.pending')
    await phone.tap('workout.execution.back_to_dashboard')

    await openAccountManagement(phone)
    await tapTile(phone, 'label.logout')
    await phone.see('workout.sync.logout_warning')
    await phone.tap('label.logout')
    await phone.see('label.logout_confirm')
    await phone.tap('label.logout')
    await phone.see('label.enter_phone_number')
    expect(await seenByCoach(services, id)).toEqual([])

    services.services.faults.clear()
    await proveNumber(phone, athlete)
    await expect.poll(() => seenByCoach(services, id)).toMatchObject([{ completedStages: 1 }])
  },
)
