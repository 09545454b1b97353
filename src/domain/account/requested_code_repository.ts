import type { Result } from '@/core/errors/result'
import type { RequestedCode } from './requested_code'

/** The code that somebody is about to type: phones drop the page while its user reads the message. */
export abstract class RequestedCodeRepository {
  /** Null when there is none that can still be typed. */
  abstract find(): Promise<Result<RequestedCode | null>>
  abstract save(code: RequestedCode): Promise<Result<void>>
  abstract delete(): Promise<Result<void>>
}
