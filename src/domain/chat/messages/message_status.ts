/**
 * How far a message has come, with the number that stands for it in stored rows. A received message is `seen` once
 * its user has looked at it.
 */
export const messageStatusValues = {
  /** Stored here, not handed to the chat service yet. */
  sending: 0,
  /** Handed over; the service has not confirmed it. */
  sentToServer: 1,
  sentSuccess: 2,
  seen: 4,
  failed: 5,
} as const

export type MessageStatus = keyof typeof messageStatusValues

/**
 * Stands for `sending` in the row of a message whose file has arrived: only then can the message itself go. One that
 * still waits for its file has the usual number.
 */
export const fileArrivedValue = 6

const byValue: ReadonlyMap<number, MessageStatus> = new Map([
  [0, 'sending'],
  [1, 'sentToServer'],
  [2, 'sentSuccess'],
  [4, 'seen'],
  [5, 'failed'],
  [fileArrivedValue, 'sending'],
  // An earlier state between `sentSuccess` and `seen`.
  [3, 'sentSuccess'],
])

export function messageStatusFromValue(value: number): MessageStatus {
  const status = byValue.get(value)
  if (status) return status
  const values = [...byValue.keys()].join(', ')
  throw new RangeError(`MessageStatus.fromValue: unknown value ${value}. Valid values are: [${values}]`)
}
