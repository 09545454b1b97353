/** What the clocks say at a moment, in milliseconds. */
export interface ClockReading {
  /** The user can set it, for example right, in the middle of a run. */
  readonly device: number
  /** Nobody sets it back, but it follows a device's clock that is set forward, and can stand still while the phone sleeps. */
  readonly secure: number
  /** By so much the service was ahead of the device, when it last said what time it is. */
  readonly ahead: number
  readonly toldAt: number
}

/**
 * When a run has begun and ended by the service's clock, which has just told the time. The device's may have been moved at
 * any moment: what the service said last before the start holds for that, and what it says now for the end, unless this
 * makes them impossible.
 */
export function settleTimes(
  { start, end }: { start: ClockReading; end: ClockReading },
  now: ClockReading,
): { startedAt: Date; completedAt: Date } {
  const present = now.device + now.ahead
  const completedAt = firstPossible(
    [end.device + now.ahead, end.device + end.ahead, present - (now.secure - end.secure)],
    { from: end.toldAt, until: present },
  )
  const startedAt = firstPossible(
    [start.device + start.ahead, start.device + now.ahead, completedAt - (end.secure - start.secure)],
    { from: start.toldAt, until: completedAt },
  )
  return { startedAt: new Date(startedAt), completedAt: new Date(completedAt) }
}

function firstPossible(times: readonly number[], { from, until }: { from: number; until: number }): number {
  const last = Math.min(Math.max(times.at(-1) ?? until, from), until)
  return times.find((time) => time >= from && time <= until) ?? last
}
