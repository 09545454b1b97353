import { FieldError, nullable, object, text } from './fields.ts'

export type Payload = Record<string, unknown>

/** A message on the socket. It is sent as a JSON array of these five members, in this order. */
export interface SocketFrame {
  joinRef: string | null
  ref: string | null
  topic: string
  event: string
  payload: Payload
}

export function readFrame(data: string): SocketFrame {
  const members: unknown = JSON.parse(data)
  if (!Array.isArray(members) || members.length !== 5) throw new FieldError('a frame has five members')
  return {
    joinRef: nullable(text)(members[0], 'join reference'),
    ref: nullable(text)(members[1], 'reference'),
    topic: text(members[2], 'topic'),
    event: text(members[3], 'event'),
    payload: object(members[4], 'payload'),
  }
}

export function writeFrame({ joinRef, ref, topic, event, payload }: SocketFrame): string {
  return JSON.stringify([joinRef, ref, topic, event, payload])
}
