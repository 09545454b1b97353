/** Where the finger is, in pixels from the middle of the microphone. Positive values are to the right and down. */
export interface Offset {
  readonly x: number
  readonly y: number
}

/** Returns what happens to the recording if the finger is lifted there. */
export function outcomeOfRelease({ x, y }: Offset): 'lock' | 'cancel' | 'send' {
  if (y < -40) return 'lock'
  return x < -60 ? 'cancel' : 'send'
}

/** Minutes, seconds and tenths: "01:05:4". */
export function formatRecordedTime(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0'))
  return [...parts, Math.floor((milliseconds % 1000) / 100)].join(':')
}
