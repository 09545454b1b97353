import { expect } from 'vitest'
import { coach } from '../../local_services/people/first_people'
import { bodybuilding } from '../../local_services/people/sports'
import { TestClient } from '../../local_services/test_client'
import { openCoaching } from '../phone/open_coaching'
import type { ServedClient } from '../phone/serve_client'
import { addSession, addSet, beginProgram, writeDetails } from '../phone/write_program'
import { journeyAtHome } from './journey'

const path = '/fitness/api/v1/Workouts/programs'

/** Signs the coach in on another device. Returns its client, and the program as the service has it. */
async function findProgram(services: ServedClient, name: string) {
  const client = new TestClient(services)
  await client.verify(coach.mobile)
  const groupId = bodybuilding.group.id
  const { body: list } = await client.request('GET', `${path}?groupId=${groupId}&page=1&pageSize=100`)
  const found = Object.values(list).find((program) => Object(program).name === name)
  const { body: program } = await client.request('GET', `${path}/${Object(found).id}`)
  return { client, program }
}

journeyAtHome(
  'a program that is being written survives a restart, and is saved after a failed attempt',
  async ({ takePhone, services }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await beginProgram(phone)
    await writeDetails(phone, 'هشت هفته قدرت')
    await addSession(phone, 'بالاتنه')
    await addSet(phone, 'پرس سینه هالتر')
    await phone.tap('workout.program.duplicate_set')
    await phone.see('ست ۲')

    await phone.restart()
    await phone.tap('workout.dashboard.new_program')
    await phone.see('workout.editor.restored')
    await phone.see('ست ۲')
    await phone.tap('workout.builder.return_to_groups')
    await phone.tap('workout.builder.return_to_sections')
    await phone.tap('workout.builder.return_to_sessions')
    await phone.tap('menu.copy')
    await phone.find('button', 'workout.builder.open').nth(1).waitFor()
    await phone.tap('label.next')
    await phone.see('workout.editor.title_2')

    phone.expectError('/Workouts/programs')
    services.services.faults.order({ method: 'POST', path: '*/Workouts/programs', answer: 'refused' })
    await phone.tap('workout.program.create')
    await phone.see('errors.network')
    await phone.tap('workout.program.create')
    await phone.see('workout.program.changes_saved')
    await phone.find('button', 'workout.dashboard.new_program').waitFor()

    const { program } = await findProgram(services, 'هشت هفته قدرت')
    const session = { name: 'بالاتنه', dayOfWeek: 7, sections: [{ blocks: [{ sets: [{}, {}] }] }] }
    expect(program).toMatchObject({ scheduleType: 'Weekly', repeatWeeks: 8, sessions: [session, session] })
  },
)

journeyAtHome(
  'if a program was changed elsewhere, the editor keeps its draft, and the coach decides',
  async ({ takePhone, services }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await beginProgram(phone)
    await writeDetails(phone, 'دو ویرایشگر')
    await addSession(phone, 'بالاتنه')
    await addSet(phone, 'پرس سینه هالتر')
    for (const level of ['groups', 'sections', 'sessions'] as const) {
      await phone.tap(`workout.builder.return_to_${level}`)
    }
    await phone.tap('label.next')
    await phone.tap('workout.program.create')
    await phone.find('button', 'workout.dashboard.new_program').waitFor()

    await openCoaching(phone, 'programs')
    await phone.find('button', 'workout.builder.actions').first().tap()
    await phone.tap('workout.program.edit', 'menuitem')
    await phone.write('ویرایشگر کندتر', 'workout.program.name')
    await phone.write('پیش‌نویس من', 'workout.program.description')
    const { client, program } = await findProgram(services, 'دو ویرایشگر')
    const { id, version } = program
    await client.request('PATCH', `${path}/${id}/name`, { name: 'نام دیگر', version })
    await phone.tap('label.next')
    await phone.tap('label.next')
    await phone.tap('label.save_changes')
    await phone.see('workout.editor.changed_elsewhere')
    await phone.tap('workout.editor.keep_mine')
    await phone.tap('label.save_changes')
    await phone.see('workout.program.changes_saved')
    expect((await client.request('GET', `${path}/${id}`)).body).toMatchObject({
      name: 'ویرایشگر کندتر',
      description: 'پیش‌نویس من',
    })
  },
)
