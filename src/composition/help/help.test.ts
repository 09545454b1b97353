import { expect, it } from 'vitest'
import { createPrivateMessageCubit } from '@/composition/chat/private_message_holders'
import { content, type MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { actionsFor } from '@/presentation/features/chat/message_menu/menu_actions'
import { reportedMessage } from '@/presentation/features/chat/message_menu/reported_message'
import type { PrivateMessageCubit } from '@/presentation/features/chat/private_message_cubit'
import type { HelpFormCubit } from '@/presentation/features/help/help_form_cubit'
import { athlete, coach } from '../../../local_services/people/first_people'
import { createHelpFormCubit, createHelpHistoryCubit } from './help_holders'

const phones = mediaPhones()

async function open({ services, person }: MediaPhone, peer: { id: string }) {
  const chat = createPrivateMessageCubit(services.get, { accountId: person.id, peerId: peer.id })
  await expect.poll(() => chat.state.status).toBe('success')
  return chat
}

async function firstMessage(chat: PrivateMessageCubit) {
  await expect.poll(() => chat.state.messages.length).toBe(1)
  const [message] = chat.state.messages
  if (!message) throw new Error('No message')
  return message
}

function outcomesOf(form: HelpFormCubit) {
  const outcomes: string[] = []
  form.effects.subscribe((outcome) => outcomes.push(outcome))
  return outcomes
}

const words = { reason: 'Spam', description: '' } as const

it('reports a received message with the text that was seen, but not after the text has changed', async () => {
  const mine = await open(await phones.take(coach), athlete)
  const phone = await phones.take(athlete)
  const theirs = await open(phone, coach)
  mine.send('buy this')
  const message = await firstMessage(theirs)
  expect(actionsFor(message)).toContain('report')

  const target = reportedMessage(theirs, message)
  const form = createHelpFormCubit(phone.services.get, athlete.id)
  const outcomes = outcomesOf(form)
  const path = '/platform/api/v1/Help/reports'
  phones.services.faults.order({ method: 'POST', path, answer: 'lost', times: 2 })
  await form.report(target, words)
  await form.report(target, words)
  expect(outcomes).toEqual(['errors.network.unanswered', 'help.sent'])
  const sent = phones.services.received.find('POST', path).map(({ body }) => body)
  expect(sent).toEqual([sent[0], sent[0], sent[0]])
  expect(sent[0]).toMatchObject({ messageContent: 'buy this', messageId: message.messageId })

  const history = createHelpHistoryCubit(phone.services.get, athlete.id, 'reports')
  await history.load()
  expect(history.state.history.items).toMatchObject([{ type: 'Message', status: 'Pending' }])

  mine.perform('edit', mine.state.messages[0] ?? message)
  mine.saveEdit('nothing to see')
  await expect.poll(() => target.read()).toBeNull()
  await form.report(target, words)
  expect(form.state.isUnavailable).toBe(true)
  expect(phones.services.received.find('POST', path)).toHaveLength(sent.length)
})

it('sends a reported picture as a decrypted file, and tells a lost connection from a deleted file', async () => {
  const mine = await open(await phones.take(coach), athlete)
  const phone = await phones.take(athlete)
  const theirs = await open(phone, coach)
  mine.sendImage(new Blob([content]), 'beach.jpg')
  const message = await firstMessage(theirs)
  const form = createHelpFormCubit(phone.services.get, athlete.id)
  const outcomes = outcomesOf(form)
  phones.order('GET', 'Files/GetFileMetadata/*', { answer: { status: 404 } })
  await form.report(reportedMessage(theirs, message), words)
  expect([outcomes, form.state.isUnavailable]).toEqual([[], true])
  phones.order('GET', 'Files/GetFileMetadata/*', { answer: 'refused' })
  await form.report(reportedMessage(theirs, message), words)
  expect([outcomes, form.state.isUnavailable]).toEqual([['help.failed'], false])
  await form.report(reportedMessage(theirs, message), words)
  expect(outcomes).toEqual(['help.failed', 'help.sent'])
  const [upload] = phones.services.received.find('PUT', '/file/api/report-evidence/*')
  expect(upload?.status).toBe(200)
})
