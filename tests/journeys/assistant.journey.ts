import { expect } from 'vitest'
import { coach } from '../../local_services/people/first_people'
import { copied, exampleIn, giveAnswer, openAssistant, writeRequest } from '../phone/ask_assistant'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a coach has a program written by an AI assistant, which corrects its errors after a report',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach })
    await phone.open()
    await openAssistant(phone)
    const request = 'هشت هفته قدرت برای «مبتدی‌ها»'
    const guide = await writeRequest(phone, request)
    expect(guide.endsWith(JSON.stringify(request))).toBe(true)

    // While the coach is using the assistant's own application, the phone ends this one.
    await phone.restart()
    await phone.tap('workout.dashboard.new_program')
    await phone.see('workout.editor.restored')
    await phone.tap('workout.ai.title')
    await phone.see(request)

    const program = exampleIn(guide)
    program.name = 'قدرت در هشت هفته'
    const [session] = program.sessions
    const row = session.sections[0].blocks[0].sets[0].rows[0]
    const faulty = { ...row, movementId: 'squat', targetValue: 0 }
    const answer = JSON.stringify({ ...program, repeatWeeks: 6 }).replace(
      JSON.stringify(row),
      JSON.stringify(faulty),
    )
    await giveAnswer(phone, answer)
    await phone.see('workout.ai.output_invalid')
    await phone.see('workout.ai.error.movement')
    const report = await copied(phone, 'workout.ai.copy_errors', 'workout.ai.errors_copied')
    const place = '$.sessions[0].sections[0].blocks[0].sets[0].rows[0]'
    expect(report.split('\n')).toEqual([
      `$.repeatWeeks: ${phone.words('workout.ai.error.schedule')}`,
      `${place}.movementId: ${phone.words('workout.ai.error.movement')}`,
      `${place}.targetType: ${phone.words('workout.ai.error.target')}`,
    ])

    await giveAnswer(phone, `\`\`\`json\n${JSON.stringify(program, null, 2)}\n\`\`\``)
    await phone.see('workout.ai.valid')
    await phone.tap('workout.ai.apply')
    await phone.see('workout.editor.title_2')
    await phone.see('قدرت در هشت هفته')
    await phone.tap('workout.program.create')
    await phone.see('workout.program.changes_saved')
    await phone.find('button', 'workout.dashboard.new_program').waitFor()
  },
)
