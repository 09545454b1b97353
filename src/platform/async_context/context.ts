/** What all variables hold for the running code; none when it is outside of every `run`. A change makes a new one. */
export type Context = Readonly<Record<symbol, unknown>> | undefined

interface Present {
  context: Context
}

// One for the whole page: tests read their modules anew, while what `install.ts` has replaced stays.
const key = Symbol.for('tavora.context')
const present: Present = Reflect.get(globalThis, key) ?? { context: undefined }
/** Whether promises, timers and streams keep the context by now. */
export const isInstalled = Reflect.has(globalThis, key)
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
