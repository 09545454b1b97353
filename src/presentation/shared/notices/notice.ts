import type { Failure } from '@/core/errors/failure'
import type { TextKey } from '@/core/texts/text_table'

/** A short report that a state holder announces and its page shows as a snack bar. */
export interface Notice {
  readonly type: 'error' | 'success' | 'info'
  readonly messageKey: TextKey
}

export const errorNotice = ({ messageKey }: Pick<Failure, 'messageKey'>): Notice => ({
  type: 'error',
  messageKey,
})
export const successNotice = (messageKey: TextKey): Notice => ({ type: 'success', messageKey })
export const infoNotice = (messageKey: TextKey): Notice => ({ type: 'info', messageKey })
