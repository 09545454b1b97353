/**
 * The state of a message, with the number that stands for it in stored rows. A received message is `seen` once the user
 * has looked at it.
 */
export const messageStatusValues = {
  /** Stored on this device, but not sent to the chat service yet. */
  sending: 0,
  /** Sent, but not confirmed by the service yet. */
  sentToServer: 1,
  sentSuccess: 2,
  seen: 4,
  failed: 5,
} as const

export type MessageStatus = keyof typeof messageStatusValues

/**
 * Stored instead of the usual number for `sending` once the file of a message is uploaded: only then can the message
 * itself be sent.
 */
export const fileArrivedValue = 6

const byValue: ReadonlyMap<number, MessageStatus> = new Map([
  [0, 'sending'],
  [1, 'sentToServer'],
  [2, 'sentSuccess'],
  [4, 'seen'],
  [5, 'failed'],
  [fileArrivedValue, 'sending'],
  // A former state between `sentSuccess` and `seen`.
  [3, 'sentSuccess'],
])

export function messageStatusFromValue(value: number): MessageStatus {
  const status = byValue.get(value)
  if (status) return status
  const values = [...byValue.keys()].join(', ')
  throw new RangeError(`MessageStatus.fromValue: unknown value ${value}. Valid values are: [${values}]`)
}
