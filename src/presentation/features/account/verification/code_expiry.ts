import type { SecureTimeService } from '@/application/device/secure_time_service'

/** Until when a code that is sent now can be typed. */
export const codeExpiry = (time: Pick<SecureTimeService, 'now'>): Date => new Date(time.now() + 120_000)
