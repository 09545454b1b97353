import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'

export interface ReasonToStay {
  holdsFor: (userId: string) => Promise<Result<boolean>>
  /** The warning that the user reads, and can override. */
  title: TextKey
  message: TextKey
}

/**
 * Reasons to warn users before they sign out or delete their account, such as results of workouts that have not been
 * uploaded yet. Each subsystem adds its own when it starts.
 */
export class ReasonsToStay {
  readonly all: ReasonToStay[] = []
}
