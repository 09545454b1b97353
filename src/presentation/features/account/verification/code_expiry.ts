import type { SecureTimeService } from '@/application/device/secure_time_service'

/** Until when a code that is sent now to a phone can be typed. */
export const codeExpiry = (time: Pick<SecureTimeService, 'now'>): Date => new Date(time.now() + 120_000)

/** The same where only the service knows, and says so: long enough to find an e-mail. */
export const longestCodeExpiry = (time: Pick<SecureTimeService, 'now'>): Date =>
  new Date(time.now() + 900_000)
