/** Creates ids for synchronisation sessions: the account's id, "::" and a random UUID. */
export const CreateSessionId = {
  newSession(accountId: string): string {
    return `${accountId}::${crypto.randomUUID()}`
  },
}
