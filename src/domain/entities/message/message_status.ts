/** How far a message has come, with the number that the database and the chat service have for it. */
export const messageStatusCodes = {
  sending: 0,
  sentToServer: 1,
  sentSuccess: 2,
  seen: 4,
  failed: 5,
} as const

export type MessageStatus = keyof typeof messageStatusCodes
