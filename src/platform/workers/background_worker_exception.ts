/** The worker has ended, or its answer could not be sent. */
export class BackgroundWorkerException extends Error {
  override readonly name = 'BackgroundWorkerException'
}
