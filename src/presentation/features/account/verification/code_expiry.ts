import type { SecureTimeService } from '@/application/device/secure_time_service'
import { type Failure, UnansweredFailure } from '@/core/errors/failure'

/** Returns the expiry time of a code that is sent to a phone now. */
export const codeExpiry = (time: Pick<SecureTimeService, 'now'>): Date => new Date(time.now() + 120_000)

/**
 * Returns an assumed expiry time, for codes whose real one only the service knows. It leaves enough time to find an
 * e-mail. The pages for these codes show no countdown.
 */
export const longestCodeExpiry = (time: Pick<SecureTimeService, 'now'>): Date =>
  new Date(time.now() + 900_000)

/** Returns the message for a failed check of a code. If no answer came, it says that the code may be used up. */
export const codeNotice = (failure: Failure): Pick<Failure, 'messageKey'> =>
  failure instanceof UnansweredFailure ? { messageKey: 'errors.code_unanswered' } : failure

/** Whether the user can request a new code at once, because this one has expired or may have been used up. */
export const isCodeSpent = (failure: Failure): boolean =>
  failure instanceof UnansweredFailure || failure.messageKey === 'errors.session_timeout'
