import type { Phone } from './phone'

/** From the home page to what was measured: of the athlete, or of the coach's athletes. */
export async function openRecords(
  phone: Phone,
  page: 'measurements' | 'one_rep_max',
  menu: 'member.personal_tools' | 'dashboard.athletes_menu' = 'member.personal_tools',
) {
  await phone.tap('label.open_menu')
  await phone.tap(`workout.${menu}`)
  await phone.tap(`workout.${page}.title`)
}
