import { athlete, coach, friend } from '../../local_services/people/first_people'
import { chooseForMessage, messageField } from '../phone/open_chat'
import { beginSession, openProgram } from '../phone/open_training'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

/** Texts as coaches write them: in two languages at once, and full of numbers. */
const lines = [
  'تمرین دویدن: 1000 800 600 400 متر',
  'کالری ۲۰۰۰ ۱۸۰۰ ۱۵۰۰، پروتئین 1.8g/kg',
  'تماس: +98 912 1234567 یا 021-8877 6655',
  'کارت 6037 9975 9974 0009 به نام نیلوفر',
  'Great session! See you شنبه at 10:30.',
  'اسکوات 4×10 با +2.5kg، تمپو 3-1-2-0',
  'وزنه‌ها 60 70 80 kg، استراحت 90s',
  'قیمت: 1,200,000 تومان (۲۰٪ تخفیف)',
  'شنبه 10:30 تا 12:00، یکشنبه استراحت',
  'Bench press رو امروز نزن!',
  'مقاله: https://example.com/blog/2025-01-15-squat',
  'Warm up: 5 min, then پرس سینه 4x8',
]

async function writtenChat(phone: Phone) {
  await signIn(phone, coach)
  const { residents } = phone.services
  residents.say(coach.id, lines.slice(0, 6).join('\n'))
  for (const line of lines.slice(6)) residents.say(coach.id, line)
  await phone.tap('label.chats')
  await phone.find('button', 'Warm up', { exact: false }).waitFor()
  // Closes the banner, which covers the list.
  await phone.page.locator('[role=alert] ~ button').last().tap()
}

export const screens: Screens = {
  written_preview: writtenChat,
  written_chat: async (phone) => {
    await writtenChat(phone)
    await phone.find('button', friend.name, { exact: false }).tap()
    await messageField(phone).waitFor()
    await chooseForMessage(phone, 'وزنه‌ها', 'menu.reply')
    await phone.write(lines[4] ?? '', 'label.message')
    await phone.tap('label.send')
    await phone.page.locator('.quote').first().waitFor()
    await chooseForMessage(phone, 'Bench press', 'menu.reply')
  },
  written_training: async (phone) => {
    await signIn(phone, athlete)
    const assignment = phone.services.training.grow({ weeks: 1, sessionsPerWeek: 1, rows: 1, rounds: 2 })
    assignment.name = 'Leg day پا، هفته 1'
    for (const { blocks } of assignment.sessions.flatMap(({ sections }) => sections))
      for (const row of blocks.flatMap(({ sets }) => sets).flatMap(({ rows }) => rows))
        Object.assign(row, { movementName: 'Barbell squat با مکث', notes: lines.join('\n') })
    await openProgram(phone, 'Leg day')
    await beginSession(phone)
    await phone.tap('workout.execution.start_group')
    await phone.see('workout.guided.done')
  },
}
