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

/** Under `{user}/{installation}`. */
export const pushRegistrationsIn = (state: State) => state.table<PushRegistration>('push_registrations')

export interface Happening {
  category: 'Chat' | 'BusinessEvent' | 'SystemMessage'
  eventType: string
  /** Connected clients may hear of the same event in another way and show it once. */
  eventId?: string
  navigationType:
    | 'Athletes'
    | 'ChatConversation'
    | 'CollaborationRequests'
    | 'SystemMessages'
    | 'TrainingProgram'
  targetId?: string
  senderId?: string
  /** `notifications.{wording}` begins the names of the texts that the client shows. */
  wording?: string
  /** Where in the recipient's workspaces it belongs. */
  place?: {
    categoryId: string
    workspaceRole: 'member' | 'mentor'
    counterpartUserId: string
    requestDirection?: 'incoming' | 'outgoing'
  }
}

const day = 86_400_000

/**
 * Tells every installation of a user what has happened, connected or not. Others read it on the way: identifiers,
 * names of events and names of texts may be in it, but nothing that anybody wrote.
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
