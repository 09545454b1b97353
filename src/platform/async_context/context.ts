/** What all variables hold for the running code; none when it is outside of every `run`. A change makes a new one. */
export type Context = Readonly<Record<symbol, unknown>> | undefined

interface Present {
  context: Context
  /** Whether promises, timers and streams keep the context by now; see `install.ts`. */
  isFollowed: boolean
}

// One for the whole page: tests read their modules anew, while what was replaced stays.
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
