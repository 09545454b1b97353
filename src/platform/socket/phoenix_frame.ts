/** A message of a Phoenix socket. It is sent as a JSON array of these five members, in this order. */
export interface PhoenixFrame {
  /** The `ref` of the frame that joined the channel. */
  joinRef: string | null
  /** Identifies a frame, so that its reply can be matched; null if no reply is expected. */
  ref: string | null
  topic: string
  event: string
  payload: unknown
}

export function writeFrame({ joinRef, ref, topic, event, payload }: PhoenixFrame): string {
  return JSON.stringify([joinRef, ref, topic, event, payload])
}

/** Parses a received message. Returns null if it is no frame. */
export function readFrame(data: unknown): PhoenixFrame | null {
  if (typeof data !== 'string') return null
  let members: unknown
  try {
    members = JSON.parse(data)
  } catch {
    return null
  }
  if (!Array.isArray(members) || members.length !== 5) return null
  const [joinRef, ref, topic, event, payload]: unknown[] = members
  if (!isRef(joinRef) || !isRef(ref) || typeof topic !== 'string' || typeof event !== 'string') return null
  return { joinRef, ref, topic, event, payload }
}

function isRef(value: unknown): value is string | null {
  return value === null || typeof value === 'string'
}
