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

/** Returns the names of the browser features that the application needs and this browser lacks. */
export function missingAbilities(): string[] {
  return Object.entries(abilities)
    .filter(([, isThere]) => !isThere())
    .map(([name]) => name)
}

/** Whether the user forbids this site to store data. Then `localStorage` throws at once, unlike all other storages. */
export function isStorageForbidden(): boolean {
  try {
    return !localStorage
  } catch {
    return true
  }
}
