import type { PrivateMessageCubit } from '../private_message_cubit'

/** The chat as its list of messages needs it. */
export interface MessageListChat
  extends Pick<
    PrivateMessageCubit,
    | 'conversation'
    | 'state'
    | 'stream'
    | 'effects'
    | 'open'
    | 'loadOlder'
    | 'loadNewer'
    | 'retryNewer'
    | 'jumpToLatest'
    | 'goToLatest'
    | 'showFirstUnread'
    | 'reachLatest'
    | 'setScrolledUp'
    | 'observeVisible'
    | 'keepPlace'
    | 'perform'
    | 'reveal'
    | 'reply'
    | 'openReplyTarget'
    | 'watchReplyTarget'
    | 'openMention'
  > {
  readonly files: Pick<PrivateMessageCubit['files'], 'state' | 'stream' | 'transfer' | 'cancel'>
}
