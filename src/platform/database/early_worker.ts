const errors = new WeakMap<Worker, string>()

/**
 * Remembers the error of a worker that is started before anything listens to it. A worker whose code cannot be loaded
 * reports that only once, so a later listener would wait for its answers forever.
 */
export function rememberError(worker: Worker): Worker {
  worker.addEventListener('error', ({ message = 'its code did not come' }) => errors.set(worker, message))
  return worker
}

export const errorOf = (worker: Worker): string | undefined => errors.get(worker)
