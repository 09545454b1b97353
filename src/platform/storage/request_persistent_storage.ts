/**
 * Asks the browser never to evict the application's data, which holds keys that exist nowhere else. Answers
 * whether it agreed; it may at a later request.
 */
export async function requestPersistentStorage(): Promise<boolean> {
  try {
    return await navigator.storage.persist()
  } catch {
    // Some private windows refuse the question itself.
    return false
  }
}
