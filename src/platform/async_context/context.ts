/** The values of all `AsyncVariable`s; undefined outside of every `run`. Each `run` makes a new object. */
export type Context = Readonly<Record<symbol, unknown>> | undefined

interface Present {
  context: Context
  /** Whether promises, timers and streams have been patched to keep the context; see `install.ts`. */
  isFollowed: boolean
}

// Shared through `globalThis`, because tests load this module again while promises, timers and streams stay patched.
const key = Symbol.for('tavora.context')
export const present: Present = Reflect.get(globalThis, key) ?? { context: undefined, isFollowed: false }
Reflect.set(globalThis, key, present)

export const presentContext = (): Context => present.context

export function runIn<R>(context: Context, body: () => R): R {
  const before = present.context
  present.context = context
  try {
    return body()
  } finally {
    present.context = before
  }
}
