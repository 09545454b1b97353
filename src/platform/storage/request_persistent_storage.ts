/**
 * Asks the browser never to evict the application's data, which can hold keys that exist nowhere else. Returns whether
 * the browser has agreed; if not, a later request may succeed.
 */
export async function requestPersistentStorage(): Promise<boolean> {
  try {
    return await navigator.storage.persist()
  } catch {
    // In some private browser windows `persist` throws.
    return false
  }
}
