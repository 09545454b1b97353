// Runs in front of the built application's other files, and is the only one that is not rewritten.
import { ModuleLoader, type RegisteredModule } from './module_loader'

const loader = new ModuleLoader(runScript)
let isStarted = false

/** What each file of the build calls when it runs; the first is the one that the page itself names. */
function register(...[imports, declare]: RegisteredModule): void {
  const script = document.currentScript
  if (!(script instanceof HTMLScriptElement)) throw new TypeError('Only scripts register modules.')
  loader.register(script.src, imports, declare)
  if (isStarted) return
  isStarted = true
  void loader.import(script.src)
}

function runScript(url: string): Promise<void> {
  const script = document.createElement('script')
  // As the links ask for it that load files early: otherwise it would be loaded again.
  script.crossOrigin = ''
  script.src = url
  return new Promise<void>((done, failed) => {
    script.onload = () => done()
    script.onerror = () => failed(new TypeError(`${url} could not be loaded`))
    document.head.append(script)
  }).finally(() => script.remove())
}

Object.assign(globalThis, { System: { register } })
