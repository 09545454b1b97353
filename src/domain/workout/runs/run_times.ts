/** What the clocks say at one moment, in milliseconds. */
export interface ClockReading {
  /** The device's clock. The user can set it during a run, for example to correct it. */
  readonly device: number
  /** A monotonic clock: it cannot be set, but may stop while the phone sleeps, and restarts with the application. */
  readonly counted: number
  /** Identifies the start of the application. Values of `counted` can only be compared within the same start. */
  readonly startId: string
  /** How far the service's clock was ahead of the device's when the service last sent its time, which is `toldAt`. */
  readonly ahead: number
  readonly toldAt: number
}

/** In milliseconds: how much shorter a duration may be than `counted` says, because clocks are not exact. */
const tolerance = 60_000

/** Returns when a run began and ended by the service's clock, whose time was received just before `now` was read. */
export function settleTimes(
  { start, end }: { start: ClockReading; end: ClockReading },
  now: ClockReading,
): { startedAt: Date; completedAt: Date } {
  const present = now.device + now.ahead
  const completedAt = present - timeBetween(end, now, { now, longest: present - end.toldAt })
  const startedAt = completedAt - timeBetween(start, end, { now, longest: completedAt - start.toldAt })
  return { startedAt: new Date(startedAt), completedAt: new Date(completedAt) }
}

/**
 * Returns the time between two readings. `moved` is how far the device's clock has been changed since the service last
 * sent its time before `from`. Nobody knows whether that was between the readings, so there are two possible lengths:
 * the shorter one counts, unless it is shorter than the monotonic clock says.
 */
function timeBetween(
  from: ClockReading,
  to: ClockReading,
  { now, longest }: { now: ClockReading; longest: number },
): number {
  const counted = from.startId === to.startId ? to.counted - from.counted : 0
  const passed = to.device - from.device
  const moved = from.ahead - now.ahead
  const possible = [passed, passed - moved].filter(
    (time) => time >= Math.max(0, counted - tolerance) && time <= longest,
  )
  return possible.length > 0 ? Math.min(...possible) : Math.max(0, Math.min(counted, longest))
}
