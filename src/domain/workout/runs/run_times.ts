interface RunTimes {
  readonly startedAt: Date
  readonly completedAt: Date
}

/**
 * The times of a run that ends in the future by the service's clock: the device's ran ahead. The run stays as long as
 * it was; one that began before the device's clock was moved began when it says. Null when they are right.
 */
export function timesPutRight(
  { startedAt, completedAt }: RunTimes,
  /** What the two clocks say now. The device's may be right again. */
  clocks: { device: Date; service: Date },
): RunTimes | null {
  const now = clocks.service.getTime()
  if (completedAt.getTime() <= now) return null
  const ahead = Math.max(clocks.device.getTime(), completedAt.getTime()) - now
  const back = (time: Date) => time.getTime() - ahead
  const started = startedAt.getTime() > now ? back(startedAt) : startedAt.getTime()
  // The clock may have been moved once more since the end.
  return { startedAt: new Date(started), completedAt: new Date(Math.max(back(completedAt), started)) }
}
