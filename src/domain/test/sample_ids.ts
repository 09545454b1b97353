/** When the n-th message was sent, in milliseconds. There is one message per second. */
export const sentAt = (n: number) => 1_700_000_000_000 + n * 1000

/** The id that the server gave the n-th message. */
export function messageId(n: number): string {
  const ticks = BigInt(sentAt(n)) * BigInt(10_000) + BigInt('122192928000000000')
  const hex = ticks.toString(16).padStart(15, '0')
  return `${hex.slice(7)}-${hex.slice(3, 7)}-1${hex.slice(0, 3)}-8000-000000000000`
}
