/** Names for sessions of synchronisation: the account, "::" and a random UUID. */
export const CreateSessionId = {
  newSession(accountId: string): string {
    return `${accountId}::${crypto.randomUUID()}`
  },
}
