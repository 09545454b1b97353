/** Loaded before everything else: it replaces the page's promises, timers and events with ones that keep the context. */
import './zone_settings'
import 'zone.js'
import 'zone.js/plugins/zone-patch-rxjs'
import { Observable } from 'rxjs'

Zone.__load_patch('uncaught_errors', (_global, zone, api) => {
  // Taken now, before a test puts its own clock in place.
  const timer = setTimeout
  const later = (callback: () => void) => Zone.root.run(() => timer(callback))

  // What nobody caught in a promise or a microtask would only be written to the console. Thrown anew, it reaches
  // the page's error hooks, and a test fails by it.
  api.onUnhandledError = (error) => {
    later(() => {
      throw error
    })
  }

  // Rejected promises are looked over as soon as the running callbacks are done. Code that is not ours (the view
  // library, browser functions) takes a promise up a moment later, and its caught errors would be reported as
  // unhandled. So look after a moment, and only when there is something to see.
  const rejected: unknown = Reflect.get(Promise, zone.__symbol__('uncaughtPromiseErrors'))
  const report = api.microtaskDrainDone
  let isDue = false
  api.microtaskDrainDone = () => {
    if (isDue || !Array.isArray(rejected) || rejected.length === 0) return
    isDue = true
    later(() => {
      isDue = false
      report()
    })
  }
})

// The replaced `finally` forgets that nobody caught the error which it passes on.
Promise.prototype.finally = function <T>(this: Promise<T>, callback?: (() => void) | null): Promise<T> {
  const settle = async () => callback?.()
  return this.then(
    (value) => settle().then(() => value),
    (error) =>
      settle().then(() => {
        throw error
      }),
  )
}

// Operators are plain functions by now, so the plug-in's change of `lift` ends up replacing Function.prototype.call
// for the whole page. Subscribers keep their context without it.
Observable.prototype.lift = Reflect.get(Observable.prototype, Zone.__symbol__('lift'))
