import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** Clears the conversation. The messages leave the screen once they are deleted from the database. */
export class Clearing {
  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<ChatServices, 'deleteChat' | 'commands'>,
  ) {
    const { accountId, peerId } = chat.conversation
    chat.own(
      services.commands
        .watchUndecided(accountId)
        .subscribe((clearings) => chat.patch({ overtakenClearing: clearings.get(peerId) ?? null })),
    )
  }

  readonly clear = (forEveryone: boolean): Promise<void> =>
    this.run({ forEveryone, removeConversation: false })

  /**
   * Decides about messages that may have come after the chat was cleared: clears them, too, or keeps them. If they are
   * kept, the chat stays cleared on this device only.
   */
  readonly settle = async (isNewCleared: boolean): Promise<void> => {
    const { overtakenClearing } = this.chat.state
    if (!overtakenClearing) return
    const { action, scope } = overtakenClearing
    if (isNewCleared) {
      const removeConversation = action === 'deleteConversation'
      return this.run({ forEveryone: scope === 'everyone', removeConversation })
    }
    // The repository has already reported the error, and the question stays open.
    await this.services.commands.dropUndecided(this.chat.conversation).catch(() => {})
  }

  private async run(reach: { forEveryone: boolean; removeConversation: boolean }): Promise<void> {
    const { chat } = this
    if (chat.state.clearingHistory) return
    const { accountId, peerId } = chat.conversation
    // An open edit is discarded together with its message.
    chat.patch({ clearingHistory: true, editing: null })
    const cleared = await this.services.deleteChat.call(accountId, { peerId, ...reach })
    chat.patch({ clearingHistory: false })
    if (!cleared.ok) chat.tell(cleared.failure)
  }
}
