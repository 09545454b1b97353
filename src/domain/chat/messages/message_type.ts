/** The kinds of messages, with the numbers that stand for them in stored rows. */
export const messageTypeValues = { text: 0, voice: 1, image: 2, video: 4 } as const

export type MessageType = keyof typeof messageTypeValues

const byValue: ReadonlyMap<number, MessageType> = new Map([
  [0, 'text'],
  [1, 'voice'],
  [2, 'image'],
  [4, 'video'],
])

export function messageTypeFromValue(value: number): MessageType {
  const type = byValue.get(value)
  if (type) return type
  const values = [...byValue.keys()].join(', ')
  throw new RangeError(`MessageType.fromValue: unknown value ${value}. Valid values: [${values}]`)
}

/** Reads a type that is given by its name or its number. Returns `text` for anything else. */
export function readMessageType(value: unknown): MessageType {
  const name = String(value ?? '')
    .trim()
    .toLowerCase()
  const number = /^[+-]?\d+$/.test(name) ? Number(name) : null
  return [...byValue].find(([known, type]) => type === name || known === number)?.[1] ?? 'text'
}
