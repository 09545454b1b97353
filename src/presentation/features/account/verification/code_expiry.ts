/** Until when a code that is sent now can be typed. */
export const codeExpiry = (): Date => new Date(Date.now() + 120_000)
