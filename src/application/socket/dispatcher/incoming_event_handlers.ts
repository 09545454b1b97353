import type { TypedIncomingEvent } from './typed_incoming_event'

type Kind = TypedIncomingEvent['kind']

type EventOf<K extends Kind> = { [P in K]: Extract<TypedIncomingEvent, { kind: P }> & { kind: P } }[K]

/**
 * The handler for each kind of event, which runs in the account's context. An account's events are handled one after
 * another, so a handler may wait for the database, but for nothing slower. It throws if the event cannot be applied.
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
