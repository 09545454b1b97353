import type { TypedIncomingEvent } from './typed_incoming_event'

type Kind = TypedIncomingEvent['kind']

type EventOf<K extends Kind> = { [P in K]: Extract<TypedIncomingEvent, { kind: P }> & { kind: P } }[K]

/**
 * Who applies which event, in the context of its account. An account's events are applied one after another, so a
 * handler waits for the database and for nothing slower. It throws what keeps the event from being applied.
 */
export type IncomingEventHandlers = {
  readonly [K in Kind]?: (event: EventOf<K>) => Promise<void>
}

export async function applyEvent<K extends Kind>(
  handlers: IncomingEventHandlers,
  event: EventOf<K>,
): Promise<void> {
  await handlers[event.kind]?.(event)
}
