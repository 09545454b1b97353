const abilities = {
  'secure context': () => isSecureContext,
  WebAssembly: () => 'WebAssembly' in globalThis,
  WebCrypto: () => 'subtle' in crypto,
  IndexedDB: () => 'indexedDB' in globalThis,
  'web locks': () => 'locks' in navigator,
  'private files': () => 'storage' in navigator && 'getDirectory' in navigator.storage,
  'renaming of private files': () =>
    'FileSystemFileHandle' in globalThis && 'move' in FileSystemFileHandle.prototype,
}

/** What this browser lacks and the application cannot do without, by name. */
export function missingAbilities(): string[] {
  return Object.entries(abilities)
    .filter(([, isThere]) => !isThere())
    .map(([name]) => name)
}

/** The user can forbid a site to store anything. Of all storages only this one says so at once. */
export function isStorageForbidden(): boolean {
  try {
    return !localStorage
  } catch {
    return true
  }
}
