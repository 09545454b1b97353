/*
 * Brings the coach into a private chat with the friend and shows it in several states. privateChat
 * signs in, lets a message arrive and opens the chat; answered adds a reply on top of that. The
 * reply and edit looks need answered, while the security and blocking looks start from
 * privateChat.
 */
import { coach, friend } from '../../local_services/people/first_people'
import { chooseForMessage, messageField, send } from '../phone/open_chat'
import type { Phone } from '../phone/phone'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

const question = 'سلام! برنامه این هفته را دیدی؟'

async function privateChat(phone: Phone) {
  await signIn(phone, coach)
  phone.services.residents.say(coach.id, question)
  await phone.tap('label.chats')
  // The name is matched in part, since the button of a chat can hold more text than the name.
  await phone.find('button', friend.name, { exact: false }).tap()
  await messageField(phone).waitFor()
}

async function answered(phone: Phone) {
  await privateChat(phone)
  // The second line is in Latin script, so one message shows both directions of writing.
  // private_chat_edit finds this message by the word Thursday.
  await send(phone, 'بله، دیدم.\nThursday is fine for me.')
  await phone.see('پیامت رسید')
}

export const screens: Screens = {
  private_chat: answered,
  private_chat_reply: async (phone) => {
    await answered(phone)
    await chooseForMessage(phone, question, 'menu.reply')
    await phone.write('یکی از خط‌ها\nو یکی دیگر', 'label.message')
  },
  private_chat_edit: async (phone) => {
    await answered(phone)
    await chooseForMessage(phone, 'Thursday', 'chat.edit_message')
    await phone.find('button', 'label.save').waitFor()
  },
  private_chat_security: async (phone) => {
    await privateChat(phone)
    await phone.tap('label.private_chat_security')
    await phone.see('label.disappearing_timer')
  },
  private_chat_blocked: async (phone) => {
    await privateChat(phone)
    await phone.find('heading', friend.name).tap()
    await phone.tap('label.menu')
    await phone.find('menuitem', 'label.block').tap()
    await phone.see('label.you_blocked_peer_message')
  },
}
