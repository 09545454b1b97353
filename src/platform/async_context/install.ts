/**
 * Patches promises, timers and streams, so that callbacks run in the context of the code that registered them. Has to
 * be imported before everything else.
 */
import { Observable, Subscriber } from 'rxjs'
import { type Context, present, presentContext, runIn } from './context'

/**
 * Binds a callback to the current context. Outside of every context there is nothing to bind, because the engine calls
 * callbacks without a context anyway.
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
  // biome-ignore lint/suspicious/noThenProperty: this replaces the original method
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
    // Workers and Node lack some of these functions.
    if (typeof timer !== 'function') continue
    const apply = (_: unknown, self: unknown, [callback, ...more]: unknown[]) =>
      Reflect.apply(timer, self, [following(callback), ...more])
    Reflect.set(globalThis, name, new Proxy(timer, { apply }))
  }
}

/**
 * Runs each subscriber in the context in which it subscribed. Streams call it synchronously, so it would otherwise run
 * in the publisher's context.
 */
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
