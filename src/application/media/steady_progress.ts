const interval = 400

/** Passes on so much of what work tells that a percentage moves and nothing else has to. */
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
