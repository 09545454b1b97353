import { tapTile } from './open_security'
import type { Phone } from './phone'
import { beginProgram } from './write_program'

/** From a coach's home page to the panel on which an assistant's program is asked for and taken in. */
export async function openAssistant(phone: Phone) {
  await beginProgram(phone)
  await tapTile(phone, 'workout.schedule.choose_type')
  await phone.tap('workout.schedule.weekly', 'option')
  await phone.write('8', 'workout.schedule.repeat_weeks')
  await phone.tap('workout.ai.title')
  await phone.find('heading', 'workout.ai.request_step').waitFor()
}

/** Answers the guide for the assistant. */
export async function writeRequest(phone: Phone, request: string): Promise<string> {
  await phone.write(request, 'workout.ai.brief')
  await tapTile(phone, phone.words('workout.ai.add_movement').split(' (')[0] ?? '')
  await phone.page.getByRole('checkbox').first().waitFor()
  // A tap on a sheet that is still coming can miss.
  await phone.settle()
  await phone.tap('workout.ai.select_page')
  await phone.page.getByRole('button', { name: /^(تأیید|Confirm) / }).tap()
  await phone.page.getByText('workout.movement.choose').waitFor({ state: 'detached' })
  return copied(phone, 'workout.ai.copy_prompt', 'workout.ai.copied')
}

/** What lies on the clipboard after a tap that the application confirms. */
export async function copied(phone: Phone, button: string, confirmation: string): Promise<string> {
  await phone.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.tap(button)
  await phone.see(confirmation)
  return phone.page.evaluate(() => navigator.clipboard.readText())
}

/** The program that the guide shows as an example, as an assistant would answer it. */
export function exampleIn(guide: string) {
  const [, example = ''] = /\(adapt to the request\):\n(.*?)\nAdditional valid/s.exec(guide) ?? []
  return JSON.parse(example)
}

export async function giveAnswer(phone: Phone, answer: string) {
  await phone.write(answer, 'workout.ai.json')
  await phone.tap('workout.ai.validate')
}
