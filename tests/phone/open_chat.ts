import type { Phone } from './phone'

/** From the first page to the chat with somebody, found by the user name. */
export async function findAndOpenChat(phone: Phone, name: string, userName: string) {
  await phone.tap('label.chats')
  await phone.tap('label.search_people')
  await phone.page.getByRole('textbox').fill(userName)
  await phone.page.getByRole('button', { name }).tap()
  await phone.page.getByRole('button', { name: phone.words('label.show_messaging_page') }).tap()
  await phone.find('textbox', 'label.message').waitFor()
}

export async function send(phone: Phone, text: string) {
  await phone.write(text, 'label.message')
  await phone.tap('label.send')
}

/** What a long touch on a message offers. */
export async function chooseForMessage(phone: Phone, text: string, action: string) {
  await phone.page.getByRole('article').locator('.text').filter({ hasText: text }).click({ button: 'right' })
  await phone.find('menuitem', action).tap()
}

/** The texts on the screen, the oldest first. */
export const textsOf = (phone: Phone) => phone.page.locator('article .text .last').allTextContents()
