import type { Result } from '@/core/errors/result'

/**
 * How far somebody has come on a way that asks for a code: phones drop the page while its user reads the message. It is
 * forgotten when the way has ended or was given up.
 */
export interface KeptStep<Step extends { otpExpiresAt: Date }> {
  /** Null when there is none, or none whose code can still be typed. */
  find(): Promise<Result<Step | null>>
  save(step: Step): Promise<Result<void>>
  delete(): Promise<Result<void>>
}
