const messageActionTypes = ['typing', 'image', 'audio', 'video', 'file', 'stop'] as const

/**
 * What a user is doing in a conversation at the moment; `stop` means that they have stopped. The server uses the same
 * names.
 */
export type MessageActionType = (typeof messageActionTypes)[number]

const otherNames: ReadonlyMap<string, MessageActionType> = new Map([
  ['photo', 'image'],
  ['voice', 'audio'],
  ['document', 'file'],
])

export function readMessageActionType(text: string | null): MessageActionType | null {
  const name = text?.trim().toLowerCase() ?? ''
  return messageActionTypes.find((type) => type === name) ?? otherNames.get(name) ?? null
}

/** What the menu of a message offers. */
export type PerformMessageActionType = 'cancelSending' | 'retry' | 'delete' | 'copy' | 'edit' | 'report'
