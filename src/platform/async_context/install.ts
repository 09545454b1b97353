/** Loaded before everything else: from here on promises, timers and streams call back in the context of whoever waits. */
import { Observable, Subscriber } from 'rxjs'
import { type Context, present, presentContext, runIn } from './context'

/**
 * The callback, bound to the present context. The engine calls it outside of every context, so without one there is
 * nothing to bind.
 */
function following<T>(callback: T): T {
  const context = presentContext()
  if (!context || typeof callback !== 'function') return callback
  return Object(function (this: unknown, ...args: unknown[]) {
    return runIn(context, () => Reflect.apply(callback, this, args))
  })
}

function followPromises(): void {
  const { then } = Promise.prototype
  // biome-ignore lint/suspicious/noThenProperty: it is theirs
  Promise.prototype.then = function (fulfilled, rejected) {
    return Reflect.apply(then, this, [following(fulfilled), following(rejected)])
  }
}

function followTimers(): void {
  const names = [
    'setTimeout',
    'setInterval',
    'queueMicrotask',
    'requestAnimationFrame',
    'requestIdleCallback',
  ]
  for (const name of names) {
    const timer: unknown = Reflect.get(globalThis, name)
    // Workers have no frames, Node has no idle time.
    if (typeof timer !== 'function') continue
    const apply = (_: unknown, self: unknown, [callback, ...more]: unknown[]) =>
      Reflect.apply(timer, self, [following(callback), ...more])
    Reflect.set(globalThis, name, new Proxy(timer, { apply }))
  }
}

/** A source calls its subscribers in the middle of the publisher's work: each gets its own context back. */
function followStreams(): void {
  const contexts = new WeakMap<object, { context: Context }>()
  const { subscribe } = Observable.prototype
  Observable.prototype.subscribe = function (...observer: unknown[]) {
    const subscriber = Reflect.apply(subscribe, this, observer)
    contexts.set(subscriber, { context: presentContext() })
    return subscriber
  }
  for (const method of ['next', 'error', 'complete'] as const) {
    const call: (value?: unknown) => void = Subscriber.prototype[method]
    Subscriber.prototype[method] = function (value?: unknown) {
      const own = contexts.get(this)
      if (!own || own.context === presentContext()) call.call(this, value)
      else runIn(own.context, () => call.call(this, value))
    }
  }
}

if (!present.isFollowed) {
  present.isFollowed = true
  followPromises()
  followTimers()
  followStreams()
}
