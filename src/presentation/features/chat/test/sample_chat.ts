import { NEVER } from 'rxjs'
import { Bloc } from '@/platform/bloc/bloc'
import { Cubit } from '@/platform/bloc/cubit'
import type { MessageFile, MessageFiles } from '@/presentation/shared/messages/message_files_cubit'
import type { ReadingPlace } from '../conversation/reading_place'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { PrivateMessageEvent } from '../private_message_event'
import { initialState, type PrivateMessageEffect, type PrivateMessageState } from '../private_message_state'

class SampleFiles extends Cubit<MessageFiles> {
  readonly asked: string[] = []

  add(files: Iterable<readonly [localId: number, file: MessageFile]>): void {
    this.emit(new Map([...this.state, ...files]))
  }

  readonly transfer = async (localId: number) => void this.asked.push(`transfer ${localId}`)
  readonly cancel = async (localId: number) => void this.asked.push(`cancel ${localId}`)
}

/** A chat with nothing behind it: it shows what it is told to, and remembers what it is asked for. */
export class SampleChat
  extends Bloc<PrivateMessageEvent, PrivateMessageState, PrivateMessageEffect>
  implements ListedChat
{
  readonly conversation = { accountId: 'me', peerId: 'peer' }
  readonly asked: PrivateMessageEvent[] = []
  readonly files = new SampleFiles(new Map())
  seen: readonly PrivateMessageViewModel[] = []
  place: ReadingPlace | null = null

  constructor(state: Partial<PrivateMessageState> = {}) {
    super({ ...initialState, status: 'success', olderHistory: 'complete', ...state })
  }

  override add(event: PrivateMessageEvent): void {
    this.asked.push(event)
    super.add(event)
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

  readonly watchReplyTarget = () => NEVER
}
