/** What the clocks say at a moment, in milliseconds. */
export interface ClockReading {
  /** The user can set it, for example right, in the middle of a run. */
  readonly device: number
  /** Nobody sets it, but it stands still while the phone sleeps, and begins anew with the application. */
  readonly counted: number
  /** Of the application: readings of different ones have nothing in common but the date. */
  readonly startId: string
  /** By so much the service was ahead of the device, when it last said what time it is. */
  readonly ahead: number
  readonly toldAt: number
}

/** The device may be some seconds more exact than what was counted. */
const tolerance = 60_000

/** When a run has begun and ended by the service's clock, which has just told the time. */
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
 * By the device's date, which may have been moved since the service told the time before `from`: then or later, nobody
 * knows. So of both lengths the shorter one holds that is not shorter than what was counted.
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
