import path from '@sqlite.org/sqlite-wasm/sqlite3.wasm?url'

const address = new URL(path, import.meta.url)

/** The compiled WebAssembly module of SQLite, separate from its JavaScript library so that both load in parallel. */
export const engineCode: Promise<WebAssembly.Module> = WebAssembly.compileStreaming(fetch(address)).catch(
  // `compileStreaming` fails if the web server does not send the file as "application/wasm".
  async () => WebAssembly.compile(await (await fetch(address)).arrayBuffer()),
)
// Prevents an "unhandled rejection": the error reaches everybody who awaits the promise.
engineCode.catch(() => {})
