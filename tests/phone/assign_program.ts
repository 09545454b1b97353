import type { Phone } from './phone'

/** Leads from a coach's list of athletes to the form that assigns the program to the last of them. */
export async function beginAssigning(phone: Phone, program: string) {
  await phone.find('button', 'workout.management.assign').last().tap()
  await phone.page.getByRole('heading', { name: program }).tap()
  await phone.see('workout.assign.period')
}

/** Fills in the price and the end date, which flexible programs need. */
export async function fillInTerms(phone: Phone, price: string) {
  await phone.write(price, 'workout.assign.amount')
  await phone.page.getByText(phone.words('workout.assign.select_end_date')).tap()
  await phone.tap('label.confirm_selection')
}

export async function confirmAssigning(phone: Phone) {
  await phone.tap('workout.assign.review')
  await phone.tap('workout.assign.confirm')
}
