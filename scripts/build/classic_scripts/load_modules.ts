// The build puts this code in front of the entry, which is the first file that runs.
import { ModuleLoader, type RegisteredModule } from './module_loader'

const addresses = document.getElementById('addresses')?.textContent ?? '{}'
const loader = new ModuleLoader(runScript, JSON.parse(addresses))
let isStarted = false

/** Every script of the page calls this when it runs. The first one is the entry, because it comes first in the page. */
function register(...[imports, declare]: RegisteredModule): void {
  const script = document.currentScript
  if (!(script instanceof HTMLScriptElement)) throw new TypeError('Only scripts register modules.')
  loader.register(script.src, imports, declare)
  if (isStarted) return
  isStarted = true
  void loader.import(script.src)
}

function runScript(url: string): Promise<void> {
  // The page contains some of the scripts itself, so that the browser compiles them while the entry runs.
  const named = [...document.scripts].find(({ src }) => src === url)
  const script = named ?? document.createElement('script')
  return new Promise<void>((done, failed) => {
    script.onload = () => done()
    script.onerror = () => failed(new TypeError(`${url} could not be loaded`))
    if (named) return
    // The scripts in the page have this attribute, too.
    script.crossOrigin = ''
    script.src = url
    document.head.append(script)
  })
}

// Removes scripts that have loaded or failed. Otherwise `runScript` would wait for a failed one instead of retrying.
for (const end of ['load', 'error']) {
  document.addEventListener(end, ({ target }) => target instanceof HTMLScriptElement && target.remove(), true)
}

Object.assign(globalThis, { System: { register } })
