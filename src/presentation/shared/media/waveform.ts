/**
 * Returns the heights of a voice's bars, from 0 to 1. They are made up, but always the same for the same seed and
 * number of bars: so a voice looks alike before and after its download.
 */
export function waveformOf(seed: string, count: number): number[] {
  const random = randomNumbers(hashOf(seed))
  const values = Array.from({ length: count }, (_, index) => {
    const value = random()
    const spike = random() > 0.7 ? random() * 1.5 : 0
    return (value + spike) * Math.sin(Math.PI * (count < 2 ? 0.5 : index / (count - 1)))
  })
  const largest = Math.max(...values)
  return values.map((value) => (largest > 0 ? Math.min(1, Math.max(0.15, value / largest)) : 0.1))
}

function hashOf(text: string): number {
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = (hash * 31 + text.charCodeAt(index)) | 0
  return hash
}

/** The "mulberry32" generator: random enough for a picture, and the same on every device. */
function randomNumbers(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}
