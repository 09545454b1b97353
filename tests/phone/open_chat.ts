import { athlete, coach } from '../../local_services/people/first_people'
import type { Phone, PhoneOptions } from './phone'

/** Leads from the home page to the chat with somebody, who is found by the user name. */
export async function findAndOpenChat(phone: Phone, name: string, userName: string) {
  await phone.tap('label.chats')
  await phone.tap('label.search_people')
  await phone.page.getByRole('textbox').fill(userName)
  // The list of chats, which is hidden below, may contain the same name.
  await phone.find('button', name, { exact: false }).filter({ visible: true }).tap()
  await phone.page.getByRole('button', { name: phone.words('label.show_messaging_page') }).tap()
  await phone.find('textbox', 'label.message').waitFor()
}

/** Returns the phones of the coach and the athlete, on which their chat with each other is open. */
export async function openBothSides(
  takePhone: (options: PhoneOptions & { of: { mobile: string } }) => Promise<Phone>,
): Promise<[Phone, Phone]> {
  const phones: [Phone, Phone] = [
    await takePhone({ of: coach }),
    await takePhone({ of: athlete, language: 'en', brightness: 'dark' }),
  ]
  await Promise.all(phones.map((phone) => phone.open()))
  await Promise.all([
    findAndOpenChat(phones[0], athlete.name, 'arash'),
    findAndOpenChat(phones[1], coach.name, 'niloofar'),
  ])
  return phones
}

export const messageField = (phone: Phone) => phone.find('textbox', 'label.message')

export async function send(phone: Phone, text: string) {
  await phone.write(text, 'label.message')
  await phone.tap('label.send')
}

/** Chooses an action from the menu that a long press on the message opens. */
export async function chooseForMessage(phone: Phone, text: string, action: string) {
  const texts = phone.page.getByRole('article').locator('.text')
  await texts.filter({ hasText: text }).first().click({ button: 'right' })
  await phone.find('menuitem', action).tap()
}

/** Returns the texts on the screen, the oldest first, without their footers. */
export const textsOf = (phone: Phone) =>
  phone.page.locator('article .text').evaluateAll((texts) =>
    texts.map((text) => {
      const words = text.cloneNode(true)
      if (words instanceof Element) words.querySelector('.footer')?.remove()
      return words.textContent
    }),
  )
