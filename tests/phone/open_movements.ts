import type { Phone } from './phone'

/** Leads from a coach's home page to the library of movements. */
export async function openMovements(phone: Phone) {
  await phone.tap('label.open_menu')
  await phone.tap('workout.dashboard.workout_menu')
  await phone.tap('workout.management.movements')
  await phone.see('workout.movements.title')
}
