/** The most characters that a user can write in a message. Longer texts of peers are shown in parts of this length. */
export const longestText = 5000
