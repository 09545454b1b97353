import type { Phone } from './phone'

/** Leads from the home page to the measurements or maxima of the athlete, or of the coach's athletes. */
export async function openRecords(
  phone: Phone,
  page: 'measurements' | 'one_rep_max',
  menu: 'member.personal_tools' | 'dashboard.athletes_menu' = 'member.personal_tools',
) {
  await phone.tap('label.open_menu')
  await phone.tap(`workout.${menu}`)
  await phone.tap(`workout.${page}.title`)
}
