import type { Translate } from '@/core/texts/translate'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** A message with its place among its neighbours. */
export interface PlacedMessage {
  readonly message: PrivateMessageViewModel
  /** Whether the message before is by the same person, of the same day, and only a little older. */
  readonly isContinued: boolean
  /** Whether the next message is by the same person, of the same day, and only a little newer. */
  readonly goesOn: boolean
}

export interface MessageDay {
  /** Local midnight. */
  readonly start: number
  readonly messages: readonly PlacedMessage[]
}

/** In milliseconds. Messages that somebody writes on one day without a pause of this length are shown as a group. */
const pause = 10 * 60_000

/** Groups the messages between two indexes by day, oldest first. `start` and `end` count from the newest message. */
export function groupByDay(
  newestFirst: readonly PrivateMessageViewModel[],
  start: number,
  end: number,
): MessageDay[] {
  const days: { start: number; messages: PlacedMessage[] }[] = []
  for (let index = end - 1; index >= start; index--) {
    const message = newestFirst[index]
    if (!message) continue
    const day = dayOf(message)
    if (days.at(-1)?.start !== day) days.push({ start: day, messages: [] })
    days.at(-1)?.messages.push({
      message,
      isContinued: isSequel(newestFirst[index + 1], message),
      goesOn: isSequel(message, newestFirst[index - 1]),
    })
  }
  return days
}

/**
 * Gives each day a React key that stays with its messages. The date cannot be the key, because with wrong clocks the
 * same day can appear twice; nor can the index, because days are added on both sides.
 */
export class DayNames {
  private readonly names = new Map<number, number>()
  private latest = 0

  /** Returns the keys of the days. Has to be called with all days that are rendered, in their order. */
  of(days: readonly MessageDay[]): number[] {
    const taken = new Set<number>()
    return days.map(({ messages }) => {
      const ids = messages.map(({ message }) => message.localId)
      const known = ids.map((id) => this.names.get(id)).find((name) => name !== undefined && !taken.has(name))
      const name = known ?? ++this.latest
      taken.add(name)
      for (const id of ids) this.names.set(id, name)
      return name
    })
  }
}

export function describeDay(start: number, today: number, translate: Translate): string {
  const { language } = translate
  const date = new Date(start)
  if (start === today) return translate.get('label.today')
  if (start === new Date(today).setDate(new Date(today).getDate() - 1))
    return translate.get('label.yesterday')
  const isThisYear = yearIn(language, date) === yearIn(language, new Date(today))
  return date.toLocaleDateString(language, {
    day: 'numeric',
    month: 'long',
    year: isThisYear ? undefined : 'numeric',
  })
}

const yearIn = (language: string, date: Date) => date.toLocaleDateString(language, { year: 'numeric' })

const dayOf = ({ sentAt }: PrivateMessageViewModel) => new Date(sentAt).setHours(0, 0, 0, 0)

function isSequel(before: PrivateMessageViewModel | undefined, after: PrivateMessageViewModel | undefined) {
  return (
    before !== undefined &&
    after !== undefined &&
    before.senderId === after.senderId &&
    after.sentAt - before.sentAt < pause &&
    dayOf(before) === dayOf(after)
  )
}
