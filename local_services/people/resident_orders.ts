/*
 * Turns the body of a request into a call to one method of `Residents`. The value of `do` selects
 * the fields that the rest of the body is checked against, so the switch works with typed
 * arguments. The result of the method is returned unchanged, such as the message id from `say`.
 */
import { fields, oneOf, optional, text, truth, variants, whole } from '../frame/fields.ts'
import { messageType } from '../services/chat/message.ts'
import type { Residents } from './residents.ts'

/**
 * If absent, it stays undefined, and the default of the called method makes the friend the writer.
 */
const from = optional(text)

/**
 * A new order needs an entry here and a case in `obey`.
 */
const order = variants('do', {
  say: fields({
    do: oneOf('say'),
    to: text,
    text,
    from,
    type: optional(messageType),
    ttlSeconds: optional(whole),
    replyTo: optional(text),
  }),
  edit: fields({ do: oneOf('edit'), to: text, messageId: text, text, from }),
  delete: fields({ do: oneOf('delete'), to: text, messageId: text, from }),
  block: fields({ do: oneOf('block'), userId: text, isBlocked: truth, from }),
  fillInbox: fields({
    do: oneOf('fillInbox'),
    to: text,
    people: whole,
    messages: whole,
    ttlSeconds: optional(whole),
  }),
  come: fields({ do: oneOf('come'), residentId: text }),
  leave: fields({ do: oneOf('leave'), residentId: text }),
})

/** Carries out an order that came over HTTP. `do` names a method of `Residents`; the rest are its arguments. */
export function obey(residents: Residents, given: unknown): unknown {
  const wanted = order(given, 'body')
  switch (wanted.do) {
    case 'say': {
      const { to, text, from, type, ttlSeconds, replyTo } = wanted
      return residents.say(to, text, { from, type, ttlSeconds, replyTo })
    }
    case 'edit':
      return residents.edit(wanted.to, wanted.messageId, wanted.text, wanted.from)
    case 'delete':
      return residents.delete(wanted.to, wanted.messageId, wanted.from)
    case 'block':
      return residents.block(wanted.userId, wanted.isBlocked, wanted.from)
    case 'fillInbox':
      // The order is passed whole, because `fillInbox` picks out the properties that it needs.
      return residents.fillInbox(wanted.to, wanted)
    case 'come':
      return residents.come(wanted.residentId)
    case 'leave':
      return residents.leave(wanted.residentId)
  }
}
