import type { Conversation } from '@/domain/chat/chats/conversation'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { ConversationWords, type WordsServices } from './conversation_words'

interface Services extends WordsServices {
  readonly storage: WordsServices['storage'] & Pick<SecureStorage, 'keys' | 'delete'>
}

/** The texts of all conversations that are not messages yet. */
export class UnsentWords {
  private readonly conversations = new Map<string, ConversationWords>()

  constructor(private readonly services: Services) {}

  of(conversation: Conversation): ConversationWords {
    const key = prefixOf(conversation.accountId) + conversation.peerId
    const words = this.conversations.get(key) ?? new ConversationWords(conversation, key, this.services)
    this.conversations.set(key, words)
    return words
  }

  async forgetAccount(accountId: string): Promise<void> {
    const prefix = prefixOf(accountId)
    const { storage, guard } = this.services
    const known = [...this.conversations].filter(([key]) => key.startsWith(prefix))
    for (const [key] of known) this.conversations.delete(key)
    await Promise.all(known.map(([, words]) => words.forget()))
    const forget = async () => storage.delete(...(await storage.keys(prefix)))
    await guard.runBoundary(forget, 'UnsentWords.forgetAccount')
  }
}

const prefixOf = (accountId: string) => `draft/${accountId}/`
