import type { Observable } from 'rxjs'
import { Bloc } from '@/platform/bloc/bloc'
import type { MessageFilesCubit } from '@/presentation/shared/message_files/message_files_cubit'
import type { PrivateMessageViewModel } from './models/private_message_view_model'
import type { PrivateMessageEvent } from './private_message_event'
import type { PrivateMessageEffect, PrivateMessageState } from './private_message_state'

/** One open conversation of one account. */
export abstract class PrivateMessageBloc extends Bloc<
  PrivateMessageEvent,
  PrivateMessageState,
  PrivateMessageEffect
> {
  abstract readonly accountId: string
  abstract readonly peerId: string

  /** `useBlocState(bloc.files, (files) => files.get(localId))` follows the file of one message. */
  abstract readonly files: MessageFilesCubit

  /**
   * What is on screen, in runs of messages that stand one after the other. Told after each scrolling and each change
   * of the list, but not while something covers the page; what the peer wrote among it then counts as seen.
   */
  abstract observeVisible(runs: readonly (readonly PrivateMessageViewModel[])[]): void

  /** Where the list stands, in pixels from its newest end, for the next time that the chat is opened. */
  abstract cacheScrollOffset(offset: number): void

  /** A quoted message that is not among those on screen; null once it is gone. */
  abstract watchReplyTarget(messageId: string): Observable<PrivateMessageViewModel | null>
}
