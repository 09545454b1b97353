import { randomUUID } from 'node:crypto'
import type { Frame } from '../frame/service.ts'
import type { State } from '../frame/state.ts'

/** An installation that wants push messages for one account. */
export interface PushRegistration {
  readonly installationId: string
  readonly installationSecret: string
  readonly pushIdentifier: string
  readonly revision: number
  readonly registrationVersion: string
  readonly generation: number
  readonly revocationSecret: string
}

/** The keys have the form `{userId}/{installationId}`. */
export const pushRegistrationsIn = (state: State) => state.table<PushRegistration>('push_registrations')

export interface Happening {
  category: 'Chat' | 'BusinessEvent' | 'SystemMessage'
  eventType: string
  /** By this id, clients recognise an event that they also get over the socket, and show it only once. */
  eventId?: string
  navigationType:
    | 'Athletes'
    | 'ChatConversation'
    | 'CollaborationRequests'
    | 'SystemMessages'
    | 'TrainingProgram'
  targetId?: string
  senderId?: string
  /** The keys of the texts that the client shows begin with `notifications.{wording}`. */
  wording?: string
  /** The workspace of the recipient to which the event belongs. */
  place?: {
    categoryId: string
    workspaceRole: 'member' | 'mentor'
    counterpartUserId: string
    requestDirection?: 'incoming' | 'outgoing'
  }
}

const day = 86_400_000

/**
 * Sends a push message to all registered installations of a user, even if they are connected. The push service can read
 * it on the way, so it may contain ids, names of events and keys of texts, but nothing that anybody has written.
 */
export function push({ state, outbox, now }: Frame, userId: string, happening: Happening) {
  const { eventId = randomUUID(), wording, place, ...rest } = happening
  const data = {
    schemaVersion: '2',
    notificationId: eventId,
    eventId,
    recipientUserId: userId,
    expiresAt: String(now() + day),
    ...rest,
    ...place,
    ...(wording && {
      contentMode: 'key',
      title: `notifications.${wording}title`,
      body: `notifications.${wording}body`,
    }),
  }
  for (const [key, { pushIdentifier }] of pushRegistrationsIn(state)) {
    if (key.startsWith(`${userId}/`)) outbox.add({ pushIdentifier, data })
  }
}
