const interval = 400

/** Throttles progress reports: passes one on only if the percentage has changed, and at most every 400 ms. */
export function steadyProgress(report: (fraction: number) => void): (fraction: number) => void {
  let reportedAt = Number.NEGATIVE_INFINITY
  let reported: number | undefined
  return (fraction) => {
    const now = performance.now()
    const percent = Math.round(fraction * 100)
    if (percent === reported || now - reportedAt < interval) return
    reportedAt = now
    reported = percent
    report(fraction)
  }
}
