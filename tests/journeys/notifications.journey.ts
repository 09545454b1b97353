import { athlete } from '../../local_services/people/first_people'
import { secondCoach } from '../../local_services/people/training'
import { journeyAtHome } from './journey'

const wording = {
  fa: { title: 'تعمیرات', body: 'فردا از ساعت ۲ تا ۳ بامداد در دسترس نیستیم.' },
  en: { title: 'Maintenance', body: 'We are away from 2 to 3 tomorrow morning.' },
}

journeyAtHome(
  'a system message that was read on one phone is no longer unread on the other',
  async ({ takePhone, services }) => {
    const here = await takePhone({ of: athlete })
    const there = await takePhone({ of: athlete, language: 'en' })
    for (const phone of [here, there]) {
      await phone.open()
      await phone.tap('label.open_menu')
    }
    const waiting = (count: string) => there.page.locator(`[aria-description="${count}"]`).waitFor()
    await waiting('2')
    services.services.tell(athlete.id, wording)
    await waiting('3')

    await here.tap('notifications.title')
    await here.page.getByRole('button').filter({ hasText: wording.fa.title }).tap()
    await here.see(wording.fa.body)
    await waiting('2')

    // A message that has arrived can also be read offline.
    await there.goOffline()
    await there.tap('notifications.title')
    await there.page.getByRole('button').filter({ hasText: wording.en.title }).tap()
    await there.see(wording.en.body)
    await there.tap('label.close')
  },
)

journeyAtHome('an entry of the inbox opens the page that it is about', async ({ takePhone }) => {
  const phone = await takePhone({ of: athlete })
  await phone.open()
  await phone.tap('label.open_menu')
  await phone.tap('notifications.title')
  await phone.page.getByRole('button').filter({ hasText: secondCoach.name }).tap()
  await phone.tap('notifications.open')
  await phone.see('label.incoming_requests')
  await phone.see(secondCoach.name)
})
