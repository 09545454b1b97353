/** What travels over a Phoenix socket: a JSON array of these five members, in this order. */
export interface PhoenixFrame {
  /** The join to which a frame of a channel belongs. */
  joinRef: string | null
  /** Names a frame whose reply is awaited. */
  ref: string | null
  topic: string
  event: string
  payload: unknown
}

export function writeFrame({ joinRef, ref, topic, event, payload }: PhoenixFrame): string {
  return JSON.stringify([joinRef, ref, topic, event, payload])
}

/** Null for anything else than a frame. */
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
