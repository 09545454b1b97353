/** Names for sessions of synchronisation: "history::" and a random UUID. */
export const CreateSessionId = {
  newSession(prefix: string): string {
    return `${prefix}::${crypto.randomUUID()}`
  },
}
