const errors = new WeakMap<Worker, string>()

/**
 * For a worker that begins before anybody listens to it. When its code does not come, it says so only once, and
 * whoever asked it later would wait for ever.
 */
export function rememberError(worker: Worker): Worker {
  worker.addEventListener('error', ({ message = 'its code did not come' }) => errors.set(worker, message))
  return worker
}

export const errorOf = (worker: Worker): string | undefined => errors.get(worker)
