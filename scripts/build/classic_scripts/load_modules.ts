// Stands in front of the entry, the first of the built files that runs.
import { ModuleLoader, type RegisteredModule } from './module_loader'

const addresses = document.getElementById('addresses')?.textContent ?? '{}'
const loader = new ModuleLoader(runScript, JSON.parse(addresses))
let isStarted = false

/** What each file of the build calls when it runs. The first to do so is the entry: the page names it before all others. */
function register(...[imports, declare]: RegisteredModule): void {
  const script = document.currentScript
  if (!(script instanceof HTMLScriptElement)) throw new TypeError('Only scripts register modules.')
  loader.register(script.src, imports, declare)
  if (isStarted) return
  isStarted = true
  void loader.import(script.src)
}

function runScript(url: string): Promise<void> {
  // The page names some itself, so that the browser compiles them while the first one runs.
  const named = [...document.scripts].find(({ src }) => src === url)
  const script = named ?? document.createElement('script')
  return new Promise<void>((done, failed) => {
    script.onload = () => done()
    script.onerror = () => failed(new TypeError(`${url} could not be loaded`))
    if (named) return
    // As the page asks for its own.
    script.crossOrigin = ''
    script.src = url
    document.head.append(script)
  })
}

// One that was read before anybody waited for it has registered its module. If it has not, whoever needs it tries again.
for (const end of ['load', 'error']) {
  document.addEventListener(end, ({ target }) => target instanceof HTMLScriptElement && target.remove(), true)
}

Object.assign(globalThis, { System: { register } })
