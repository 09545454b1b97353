import type { SecureTimeService } from '@/application/device/secure_time_service'
import { type Failure, UnansweredFailure } from '@/core/errors/failure'

/** Until when a code that is sent now to a phone can be typed. */
export const codeExpiry = (time: Pick<SecureTimeService, 'now'>): Date => new Date(time.now() + 120_000)

/** The same where only the service knows, and says so: long enough to find an e-mail. */
export const longestCodeExpiry = (time: Pick<SecureTimeService, 'now'>): Date =>
  new Date(time.now() + 900_000)

/** What to say of a code that was sent: without an answer it may be used up, and nobody can look. */
export const codeNotice = (failure: Failure): Pick<Failure, 'messageKey'> =>
  failure instanceof UnansweredFailure ? { messageKey: 'errors.code_unanswered' } : failure

/** The next code can be asked for at once: the time of this one is over, or it may have served unheard. */
export const isCodeSpent = (failure: Failure): boolean =>
  failure instanceof UnansweredFailure || failure.messageKey === 'errors.session_timeout'
