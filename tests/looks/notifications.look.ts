/*
 * Shows the notifications in the drawer, in their list and as banners over the home page. The list
 * is opened for an athlete or a coach, as their entries differ. Banners need a connected phone, so
 * those ways first prove the connection with one message and then send another.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

async function inbox(phone: Phone, person: { mobile: string }) {
  await signIn(phone, person)
  await phone.tap('label.open_menu')
  await phone.tap('notifications.title')
  await phone.see('brand.name')
}

/** Waits until the phone is connected, so that messages from now on are new ones, which get a banner. */
async function beConnected(phone: Phone) {
  await signIn(phone, coach)
  phone.services.residents.say(coach.id, 'سلام')
  await phone.tap('label.chats')
  // Seeing the message shows that the phone has received it from the service.
  await phone.see('سلام')
  // Returns home, since the chat list already shows new messages itself.
  await phone.tap('label.home')
  await phone.settle()
}

export const screens: Screens = {
  notifications_drawer: async (phone) => {
    await signIn(phone, coach)
    await phone.tap('label.open_menu')
    await phone.see('notifications.title')
    await phone.settle()
  },
  notifications: (phone) => inbox(phone, athlete),
  notifications_announcements: async (phone) => {
    await inbox(phone, athlete)
    await phone.tap('notifications.announcements', 'tab')
    await phone.settle()
  },
  notifications_entry: async (phone) => {
    await inbox(phone, coach)
    // The pattern holds the name in both scripts, because pictures are taken in each language.
    await phone.page
      .getByRole('button')
      .filter({ hasText: /کاوه|Kav/ })
      .tap()
    await phone.see('label.close')
  },
  notifications_banner: async (phone) => {
    await beConnected(phone)
    phone.services.residents.say(coach.id, 'سلام')
    await phone.see('notifications.chat_body')
  },
  notifications_banner_system: async (phone) => {
    await beConnected(phone)
    const fa = { title: 'تعمیرات', body: 'فردا از ساعت ۲ تا ۳ بامداد در دسترس نیستیم.' }
    const en = { title: 'Maintenance', body: 'We are away from 2 to 3 tomorrow morning.' }
    // Sends both languages, and the phone is expected to show the one it is set to.
    phone.services.tell(coach.id, { fa, en })
    await phone.see(phone.language === 'fa' ? fa.title : en.title)
  },
}
