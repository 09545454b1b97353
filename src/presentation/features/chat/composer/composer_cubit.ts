import { merge } from 'rxjs'
import type { ConversationWords } from '@/application/chat/messages/conversation_words'
import { longestText } from '@/domain/chat/messages/longest_text'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'

type Chat = Pick<PrivateMessageCubit, 'state' | 'stream' | 'send' | 'saveEdit' | 'setTyping'>

/** The text in the composer: the edit that is open, or else the draft. */
export class ComposerCubit extends Cubit<{ readonly text: string }> {
  constructor(
    private readonly chat: Chat,
    private readonly words: Pick<ConversationWords, 'changes' | 'draft' | 'edits' | 'write' | 'edit'>,
  ) {
    super({ text: '' })
    this.show()
    this.own(merge(words.changes, chat.stream).subscribe(() => this.show()))
  }

  readonly write = (text: string): void => {
    // The field's own `maxLength` does not stop letters that an input method is still composing.
    if (text.length > Math.max(longestText, this.state.text.length)) return
    this.patch({ text })
    const { editing } = this.chat.state
    if (editing) {
      const { localId, payload } = editing.message
      this.words.edit(localId, text === payload.content ? null : text)
    } else {
      this.chat.setTyping(text.trim() !== '')
      this.words.write(text)
    }
  }

  /** Sends the message or saves the edit. */
  readonly send = (): void => {
    const text = this.state.text.trim()
    if (text === '') return
    if (this.chat.state.editing) void this.chat.saveEdit(text)
    else void this.chat.send(text)
  }

  private show(): void {
    const { editing } = this.chat.state
    const { draft, edits } = this.words
    const edit = edits.find(({ localId }) => localId === editing?.message.localId)
    const text = editing ? (edit?.text ?? editing.message.payload.content) : draft.text
    this.patch({ text })
  }
}
