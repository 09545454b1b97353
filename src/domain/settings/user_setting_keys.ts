/** Keys of settings that several features read or write. */

/** When the chat was last cleared, in milliseconds since the epoch. */
export const chatLastClearedAtSettingKey = (peerUserId: string) => `chat.last_cleared_at.${peerUserId}`

/** How far the chat was scrolled, in pixels with two decimals. */
export const chatScrollOffsetSettingKey = (peerUserId: string) => `chat.scroll_offset.${peerUserId}`

/** What was written to the peer last and is a message by now, or was deleted: its ids, with blanks between them. */
export const goneWordsSettingKey = (peerUserId: string) => `chat.sent_draft.${peerUserId}`

/** Followed by the local id of a message to the peer: words that the server has refused, still sealed, and why. */
export const refusedTextKeyPrefix = (peerUserId: string) => `chat.refused_text.${peerUserId}.`

/** How many seconds new messages of the chat live. */
export const privateChatTtlSettingKey = (peerUserId: string) =>
  `chat.private.security.${peerUserId}.ttl_seconds`

/** Who has blocked whom, and who is deleted, as JSON by the peer: as far as it stands in the way of writing. */
export const obstaclesSettingKey = 'presence.obstacles'

/** Two key versions as JSON; there while the account's key was changed elsewhere and this device has the old one. */
export const pendingRecoverySettingKey = 'identity.pending_recovery.version_pair'

/** Names this installation's database of the account, for the server: local ids mean something only there. */
export const databaseNamespaceSettingKey = 'chat.database.namespace'

/** "true" once the device has fetched the whole list of conversations. */
export const chatListSyncedSettingKey = 'chat.list.server_sync_completed'

/** Followed by the local id of a message that its user took back while nobody knew whether it had arrived; to whom. */
export const takenBackKeyPrefix = 'chat.taken_back.'

/** Followed by the local id of a message whose file is being sent. */
export const unfinishedUploadKeyPrefix = 'chat.unfinished_upload.'
