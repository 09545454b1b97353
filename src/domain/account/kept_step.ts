import type { Result } from '@/core/errors/result'

/**
 * Stores how far the user has come in a process that asks for one-time codes, because phones may unload the page while
 * the user looks up the code in another application. Callers delete the step when the process has ended or was given
 * up.
 */
export interface KeptStep<Step extends { otpExpiresAt: Date }> {
  /** Returns null if there is no step to continue with: none is stored, for example, or its code has expired. */
  find(): Promise<Result<Step | null>>
  save(step: Step): Promise<Result<void>>
  delete(): Promise<Result<void>>
}
