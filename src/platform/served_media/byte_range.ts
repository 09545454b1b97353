/** The part of a body that a request asks for: [start, end), or all of it. */
export type ByteRange =
  | { readonly kind: 'whole' | 'partial'; readonly start: number; readonly end: number }
  | { readonly kind: 'unsatisfiable' }

/** Parses a "range" header. Several ranges at once, or anything but bytes, count as a request for everything. */
export function parseRange(header: string | null, length: number): ByteRange {
  const whole = { kind: 'whole', start: 0, end: length } as const
  const [, first, last] = /^bytes=([^,-]*)-([^,]*)$/.exec(header ?? '') ?? []
  if (first === undefined || last === undefined) return whole
  const [from, to] = [toNumber(first), toNumber(last)]
  // Without a first byte, the last number counts from the end.
  const start = first.trim() === '' ? length - Math.min(to, length) : from
  const end = first.trim() === '' || last.trim() === '' ? length : Math.min(to + 1, length)
  return start < end ? { kind: 'partial', start, end } : { kind: 'unsatisfiable' }
}

/** Returns NaN for anything but digits, which makes the range unsatisfiable, unless the text is empty. */
function toNumber(text: string): number {
  return /^\s*\d+\s*$/.test(text) ? Number(text) : Number.NaN
}
