import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'

export interface ReasonToStay {
  holdsFor: (userId: string) => Promise<Result<boolean>>
  /** What the user reads before going on all the same. */
  title: TextKey
  message: TextKey
}

/**
 * What speaks against signing an account out here, such as results that no service knows yet. Each subsystem adds
 * its own while the application is put together.
 */
export class ReasonsToStay {
  readonly all: ReasonToStay[] = []
}
