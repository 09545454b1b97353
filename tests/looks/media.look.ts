/*
 * Shows a chat with media in different states, a picture opened from it, and the refusal of the
 * microphone. All three start from the same chat, whose messages are sent one after another so
 * that each is in a known state before the next arrives.
 */
import { coach, friend } from '../../local_services/people/first_people'
import type { Phone } from '../phone/phone'
import { sendPicture, sendVoice } from '../phone/send_media'
import { signIn } from '../phone/sign_in'
import type { Screens } from './look'

/** Opens a chat with a downloaded picture, a covered one, and a voice message that is not downloaded yet. */
async function mediaMessages(phone: Phone) {
  await signIn(phone, coach)
  await sendPicture(phone, coach)
  await phone.tap('label.chats')
  await phone.find('button', friend.name, { exact: false }).tap()
  await phone.tap('label.download')
  await phone.find('button', 'label.image').waitFor()
  // The limited lifetime is what makes this picture a covered one.
  await sendPicture(phone, coach, { ttlSeconds: 60 })
  // The first picture is downloaded and has lost its button, so a download button now belongs to
  // the second.
  await phone.find('button', 'label.download').waitFor()
  await sendVoice(phone, coach)
  // Position 1 is the second download button, which appears with the voice message.
  await phone.find('button', 'label.download').nth(1).waitFor()
}

export const screens: Screens = {
  media_messages: mediaMessages,
  media_gallery: async (phone) => {
    await mediaMessages(phone)
    await phone.find('button', 'label.image').first().tap()
  },
  microphone_refused: async (phone) => {
    await mediaMessages(phone)
    // Holds the button for 600 ms, because a plain click would let go at once and not start a
    // recording.
    await phone.find('button', 'chat.record_voice').hover()
    await phone.page.mouse.down()
    await phone.page.waitForTimeout(600)
    await phone.page.mouse.up()
  },
}
