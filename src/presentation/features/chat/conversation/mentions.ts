import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

/** Looks up the user that a message mentions, and opens their profile. */
export async function openMention(
  chat: ChatContext,
  { profiles }: Pick<ChatServices, 'profiles'>,
  userName: string,
  localId: number,
): Promise<void> {
  const wanted = chat.begin('openMention')
  chat.patch({ mentionLoadingId: localId })
  const found = await profiles.getUserIdByUserName(userName)
  if (!wanted()) return
  chat.patch({ mentionLoadingId: null })
  if (!found.ok) chat.tell(found.failure)
  else if (found.value) chat.announce({ name: 'openProfile', userId: found.value })
  else chat.tell({ messageKey: 'info.user_name_not_found' })
}
