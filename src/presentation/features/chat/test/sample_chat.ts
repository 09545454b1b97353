import { NEVER } from 'rxjs'
import { Cubit } from '@/platform/state_holders/cubit'
import type { MessageFile, MessageFiles } from '@/presentation/shared/messages/message_files_cubit'
import type { ReadingPlace } from '../conversation/reading_place'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { initialState, type PrivateMessageEffect, type PrivateMessageState } from '../private_message_state'

class SampleFiles extends Cubit<MessageFiles> {
  readonly asked: string[] = []

  add(files: Iterable<readonly [localId: number, file: MessageFile]>): void {
    this.emit(new Map([...this.state, ...files]))
  }

  readonly transfer = async (localId: number) => void this.asked.push(`transfer ${localId}`)
  readonly cancel = async (localId: number) => void this.asked.push(`cancel ${localId}`)
}

/**
 * A fake chat without services. Tests set its state with `show`, and find the calls to most of its methods in `asked`.
 */
export class SampleChat extends Cubit<PrivateMessageState, PrivateMessageEffect> implements MessageListChat {
  readonly conversation = { accountId: 'me', peerId: 'peer' }
  readonly asked: (readonly [what: string, ...values: unknown[]])[] = []
  readonly files = new SampleFiles(new Map())
  seen: readonly PrivateMessageViewModel[] = []
  place: ReadingPlace | null = null

  readonly open = this.remember('open')
  readonly loadOlder = this.remember('loadOlder')
  readonly loadNewer = this.remember('loadNewer')
  readonly retryNewer = this.remember('retryNewer')
  readonly jumpToLatest = this.remember('jumpToLatest')
  readonly goToLatest = this.remember('goToLatest')
  readonly showFirstUnread = this.remember('showFirstUnread')
  readonly reachLatest = this.remember('reachLatest')
  readonly setScrolledUp = this.remember('setScrolledUp')
  readonly perform = this.remember('perform')
  readonly reveal = this.remember('reveal')
  readonly reply = this.remember('reply')
  readonly openReplyTarget = this.remember('openReplyTarget')
  readonly openMention = this.remember('openMention')
  readonly send = this.remember('send')
  readonly saveEdit = this.remember('saveEdit')
  readonly setTyping = this.remember('setTyping')
  readonly sendRecording = this.remember('sendRecording')
  readonly cancelRecording = this.remember('cancelRecording')

  constructor(state: Partial<PrivateMessageState> = {}) {
    super({ ...initialState, status: 'success', olderHistory: 'complete', ...state })
  }

  show(changes: Partial<PrivateMessageState>): void {
    this.patch(changes)
  }

  tell(effect: PrivateMessageEffect): void {
    this.announce(effect)
  }

  readonly observeVisible = (runs: readonly (readonly PrivateMessageViewModel[])[]): void => {
    this.seen = runs.flat()
  }

  readonly keepPlace = (place: ReadingPlace | null): void => {
    this.place = place
  }

  readonly startRecording = async (): Promise<void> => {
    this.asked.push(['startRecording'])
    this.announce({ name: 'recordingStarted' })
  }

  readonly watchReplyTarget = () => NEVER

  private remember(what: string) {
    return async (...values: unknown[]): Promise<void> => void this.asked.push([what, ...values])
  }
}
