/** What a user can write in one message, in characters. A peer's client may send more: so much is shown at a time. */
export const longestText = 5000
