import 'zone.js'

// zone.js means to tell the page of rejections that nobody caught, but its own way fails for listeners of the
// window, and those errors would never be reported.
if ('PromiseRejectionEvent' in globalThis) {
  Reflect.set(Zone, Zone.__symbol__('unhandledPromiseRejectionHandler'), (reason: unknown) => {
    // The event wants a promise; the rejected one would count as one more that nobody caught.
    const promise = Promise.resolve()
    globalThis.dispatchEvent(new PromiseRejectionEvent('unhandledrejection', { promise, reason }))
  })
}
