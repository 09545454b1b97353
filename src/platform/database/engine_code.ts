import path from '@sqlite.org/sqlite-wasm/sqlite3.wasm?url'

const address = new URL(path, import.meta.url)

/** SQLite itself. Stands apart from the library that speaks to it, so that both can be read at the same time. */
export const engineCode: Promise<WebAssembly.Module> = WebAssembly.compileStreaming(fetch(address)).catch(
  // Some web servers do not say what it is.
  async () => WebAssembly.compile(await (await fetch(address)).arrayBuffer()),
)
// Whoever waits for it hears of it.
engineCode.catch(() => {})
