import type { PrivateMessageBloc } from '../private_message_bloc'

/** The chat as its list of messages needs it. */
export interface ListedChat
  extends Pick<
    PrivateMessageBloc,
    | 'conversation'
    | 'add'
    | 'state'
    | 'stream'
    | 'effects'
    | 'observeVisible'
    | 'keepPlace'
    | 'watchReplyTarget'
  > {
  readonly files: Pick<PrivateMessageBloc['files'], 'state' | 'stream' | 'transfer' | 'cancel'>
}
