import type { AccountTurns } from '@/application/socket/account_turns'
import type { ChatQuestions } from '@/application/socket/chat_questions'
import { AccountContext } from '@/core/context/account_context'
import { isTrue, object, text } from '@/core/json/json_reader'
import type { ChatMutationRepository } from '@/domain/chat/chats/chat_mutation_repository'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { whileCurrent } from '@/platform/promises/while_current'
import type { ApplyChatChangesUseCase } from '../chats/apply_chat_changes_use_case'
import { readToldChanges } from './models/told_changes'

const mostPages = 20
const patience = 10_000

const readPlace = object((field) => ({
  hasMore: field('hasMore', isTrue),
  nextEventId: field('nextEventId', text, null),
}))

/** Fetches and applies edits, deletions and clearings that this device has missed. */
export class ChangeReplay {
  constructor(
    private readonly mutations: Pick<ChatMutationRepository, 'cursor'>,
    private readonly changes: Pick<ApplyChatChangesUseCase, 'call'>,
    private readonly questions: Pick<ChatQuestions, 'ask'>,
    private readonly turns: AccountTurns,
  ) {}

  /** Replays the changes to messages of a conversation or, without a peer, those that concern whole conversations. */
  async run(isCurrent: () => boolean, peerUserId?: string): Promise<void> {
    const still = whileCurrent(isCurrent)
    const scope = peerUserId === undefined ? 'chat.conversation.changes' : 'chat.mutations'
    const afterEventId =
      (await still(this.mutations.cursor(AccountContext.currentId, peerUserId))) ?? undefined
    let continuation: string | undefined
    for (let page = 0; page < mostPages; page++) {
      const sessionId = crypto.randomUUID()
      const answer = await still(
        this.questions.ask({
          event: `${scope}.request`,
          payload: { sessionId, peerUserId, afterEventId, continuation },
          repeated: ['sessionId'],
          patience,
        }),
      )
      const told = readToldChanges(scope, peerUserId)(answer)
      await still(this.turns.take(() => this.changes.call(told, { isCurrent, replay: true })))

      const { hasMore, nextEventId } = readPlace(answer)
      if (!hasMore) return
      const isFurther =
        nextEventId !== null &&
        (continuation === undefined || MessagePosition.compare(nextEventId, continuation) > 0)
      if (!isFurther) throw new Error('Chat change pagination made no progress')
      continuation = nextEventId
    }
    // The pages so far are stored together with the cursor, so the next replay continues after them.
    throw new Error('Chat change reconciliation exceeded its page budget')
  }
}
