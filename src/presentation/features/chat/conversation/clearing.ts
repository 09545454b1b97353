import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** The user clears the conversation. The messages go when the database lets go of them. */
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

  /** What came after the conversation was cleared goes as well, or stays, and then so does all at the server's. */
  readonly settle = async (isNewCleared: boolean): Promise<void> => {
    const { overtakenClearing } = this.chat.state
    if (!overtakenClearing) return
    const { action, scope } = overtakenClearing
    if (isNewCleared) {
      const removeConversation = action === 'deleteConversation'
      return this.run({ forEveryone: scope === 'everyone', removeConversation })
    }
    // The repository has reported what goes wrong, and the question stays.
    await this.services.commands.dropUndecided(this.chat.conversation).catch(() => {})
  }

  private async run(reach: { forEveryone: boolean; removeConversation: boolean }): Promise<void> {
    const { chat } = this
    if (chat.state.clearingHistory) return
    const { accountId, peerId } = chat.conversation
    // What was typed for one of the messages goes with it.
    chat.patch({ clearingHistory: true, editing: null })
    const cleared = await this.services.deleteChat.call(accountId, { peerId, ...reach })
    chat.patch({ clearingHistory: false })
    if (!cleared.ok) chat.tell(cleared.failure)
  }
}
