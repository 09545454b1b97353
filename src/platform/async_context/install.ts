/** Loaded before everything else: it replaces the page's promises, timers and events with ones that keep the context. */
import 'zone.js'
import 'zone.js/plugins/zone-patch-rxjs'
import { Observable } from 'rxjs'
import './uncaught_rejections'

// Rejected promises are looked over as soon as the running callbacks are done. Code that is not ours (the view
// library, browser functions) takes a promise up a moment later, and its caught errors would be reported as
// unhandled. So look after a moment, and only when there is something to see.
Zone.__load_patch('late_rejections', (_global, zone, api) => {
  const rejected: unknown = Reflect.get(Promise, zone.__symbol__('uncaughtPromiseErrors'))
  const report = api.microtaskDrainDone
  let isDue = false
  api.microtaskDrainDone = () => {
    if (isDue || !Array.isArray(rejected) || rejected.length === 0) return
    isDue = true
    Zone.root.run(() =>
      setTimeout(() => {
        isDue = false
        report()
      }),
    )
  }
})

// Operators are plain functions by now, so the plug-in's change of `lift` ends up replacing Function.prototype.call
// for the whole page. Subscribers keep their context without it.
Observable.prototype.lift = Reflect.get(Observable.prototype, Zone.__symbol__('lift'))
