import { athlete, coach } from '../../local_services/people/first_people'
import { beginAssigning, confirmAssigning, fillInTerms } from '../phone/assign_program'
import { openCoaching } from '../phone/open_coaching'
import { beginSession, openPlan, openProgram } from '../phone/open_training'
import { payAtGateway } from '../phone/pay'
import { journeyAtHome } from './journey'

const program = 'تمرین خانگی بدون وسیله'

journeyAtHome('an athlete pays for a program at the second try and trains with it', async ({ takePhone }) => {
  const coachsPhone = await takePhone({ of: coach })
  await coachsPhone.open()
  await openCoaching(coachsPhone, 'athletes')
  await beginAssigning(coachsPhone, program)
  await fillInTerms(coachsPhone, '300000')
  await confirmAssigning(coachsPhone)
  await coachsPhone.see('workout.details.pending_payment')

  const phone = await takePhone({ of: athlete })
  await phone.open()
  await openPlan(phone, program)
  await phone.see('workout.assignment.sessions_after_payment')
  await phone.tap('workout.order.payment_continue')
  await phone.see('workout.order.details')
  await payAtGateway(phone, 'Refuse', 'workout.order.payment_continue')
  await phone.see('commerce.payment.cancelled')
  await phone.tap('label.workspace_orders')
  await phone.see('workout.filter.Cancelled')
  await phone.page
    .getByRole('article')
    .filter({ hasText: program })
    .getByRole('button', { name: phone.words('workout.order.payment_continue') })
    .tap()
  await phone.page.getByRole('button', { name: /· Pay$/ }).tap()
  await phone.see('commerce.payment.paid')
  const pending = coachsPhone.page.getByText(coachsPhone.words('workout.details.pending_payment'))
  await pending.waitFor({ state: 'detached' })
  await phone.tap('label.close')
  await openProgram(phone, program)
  await beginSession(phone)

  await coachsPhone.find('button', 'workout.order.title').last().tap()
  await coachsPhone.see('workout.order.payment_active')
  await coachsPhone.page.getByText(/۲۷۰/).first().waitFor()
})
