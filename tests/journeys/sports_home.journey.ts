import { athlete, coach } from '../../local_services/people/first_people'
import { beginSession, goOn } from '../phone/open_training'
import { journeyAtHome } from './journey'

journeyAtHome('the home page opens the session of the day, and shows its result', async ({ takePhone }) => {
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await phone.see('workout.dashboard.status.NotStarted')
  await phone.tap('workout.member.open_today_session')
  await beginSession(phone)
  await goOn(phone, 2)
  await phone.tap('workout.session.complete')
  await phone.tap('workout.execution.finish_incomplete')
  await phone.see('workout.sync.synced')
  await phone.tap('workout.execution.back_to_dashboard')
  await phone.see('workout.dashboard.status.Incomplete')

  // Without a network, the last known state is shown.
  await phone.goOffline()
  await phone.restart()
  await phone.see('workout.dashboard.status.Incomplete')
})

journeyAtHome('the home page leads to the programs on a day without a session', async ({ takePhone }) => {
  const phone = await takePhone({ of: athlete })
  await phone.setClock(Date.now() + 86_400_000)
  await phone.open()
  await phone.see('workout.member.today_empty')
  await phone.tap('workout.member.assignments')
  await phone.find('heading', 'workout.member.assignments').waitFor()
})

journeyAtHome('a coach sees on the home page whose program ends soon', async ({ takePhone }) => {
  const phone = await takePhone({ of: coach })
  await phone.open()
  await phone.page.getByText(phone.words('workout.dashboard.expiring')).tap()
  await phone.page.getByText('سارا مرادی').first().tap()
  await phone.see('workout.details.start_date')
})
