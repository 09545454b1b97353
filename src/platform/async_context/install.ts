/** Loaded before everything else: it replaces the page's promises, timers and events with ones that keep the context. */
import 'zone.js'
import 'zone.js/plugins/zone-patch-rxjs'
