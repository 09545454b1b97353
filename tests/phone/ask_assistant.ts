import { tapTile } from './open_security'
import type { Phone } from './phone'
import { beginProgram } from './write_program'

/** Leads from a coach's home page to the panel where a program is requested from an AI assistant and imported. */
export async function openAssistant(phone: Phone) {
  await beginProgram(phone)
  await tapTile(phone, 'workout.schedule.choose_type')
  await phone.tap('workout.schedule.weekly', 'option')
  await phone.write('8', 'workout.schedule.repeat_weeks')
  await phone.tap('workout.ai.title')
  await phone.find('heading', 'workout.ai.request_step').waitFor()
}

/** Writes the request, and returns the instructions for the assistant, which the application has copied. */
export async function writeRequest(phone: Phone, request: string): Promise<string> {
  await phone.write(request, 'workout.ai.brief')
  await tapTile(phone, phone.words('workout.ai.add_movement').split(' (')[0] ?? '')
  await phone.page.getByRole('checkbox').first().waitFor()
  // A tap could miss a sheet that is still moving.
  await phone.settle()
  await phone.tap('workout.ai.select_page')
  await phone.page.getByRole('button', { name: /^(تأیید|Confirm) / }).tap()
  await phone.page.getByText('workout.movement.choose').waitFor({ state: 'detached' })
  return copied(phone, 'workout.ai.copy_prompt', 'workout.ai.copied')
}

/** Taps the button, waits for the confirmation, and returns what was copied to the clipboard. */
export async function copied(phone: Phone, button: string, confirmation: string): Promise<string> {
  await phone.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.tap(button)
  await phone.see(confirmation)
  return phone.page.evaluate(() => navigator.clipboard.readText())
}

/** Returns the example program from the instructions, which an assistant could answer with. */
export function exampleIn(guide: string) {
  const [, example = ''] = /\(adapt to the request\):\n(.*?)\nAdditional valid/s.exec(guide) ?? []
  return JSON.parse(example)
}

export async function giveAnswer(phone: Phone, answer: string) {
  await phone.write(answer, 'workout.ai.json')
  await phone.tap('workout.ai.validate')
}
