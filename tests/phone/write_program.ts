import { tapTile } from './open_security'
import type { Phone } from './phone'

/** Leads from a coach's home page to the editor with a new program. */
export async function beginProgram(phone: Phone) {
  await phone.tap('workout.dashboard.new_program')
  await phone.see('workout.editor.title_0')
}

/** Fills in the details of the program, and goes on to its sessions. */
export async function writeDetails(phone: Phone, name: string) {
  await phone.write(name, 'workout.program.name')
  await tapTile(phone, 'workout.schedule.choose_type')
  await phone.tap('workout.schedule.weekly', 'option')
  await phone.write('8', 'workout.schedule.repeat_weeks')
  await phone.tap('label.next')
  await phone.see('workout.editor.title_1')
}

/** Adds a session with one section and one group, and leaves the group open. */
export async function addSession(phone: Phone, name: string) {
  await phone.tap('workout.program.add_session')
  await phone.write(name, 'workout.editor.session_name')
  await tapTile(phone, 'workout.program.choose_day')
  await phone.tap('workout.editor.day_0', 'option')
  await phone.tap('label.save')
  await phone.tap('workout.builder.add_section')
  await phone.write('تمرین اصلی', 'workout.section.name')
  await phone.tap('label.save')
  await phone.tap('workout.block.add_group')
  await phone.write('سوپرست', 'workout.rows.group_name')
  await phone.tap('label.save')
  await phone.find('button', 'workout.program.add_set').waitFor()
}

export async function addSet(phone: Phone, movement: string) {
  await phone.tap('workout.program.add_set')
  const found = phone.page.getByRole('button', { name: movement, exact: true })
  await found.waitFor()
  // A tap could miss a sheet that is still moving.
  await phone.settle()
  await found.tap()
  await phone.find('button', 'workout.program.duplicate_set').last().waitFor()
}
