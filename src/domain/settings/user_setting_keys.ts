/** Keys of settings about chats and encryption keys. */

/**
 * When the chat was cleared, in milliseconds since the epoch. The application only reads and deletes this setting now.
 */
export const chatLastClearedAtSettingKey = (peerUserId: string) => `chat.last_cleared_at.${peerUserId}`

/**
 * Where the user was reading in the chat: a `ReadingPlace` as JSON. Earlier versions stored a scroll position in
 * pixels.
 */
export const chatScrollOffsetSettingKey = (peerUserId: string) => `chat.scroll_offset.${peerUserId}`

/**
 * The ids of the latest unsent texts to the peer that became messages or were cleared, so that they do not return.
 * Separated by spaces.
 */
export const goneWordsSettingKey = (peerUserId: string) => `chat.sent_draft.${peerUserId}`

/** Followed by a message's local id. Stores the encrypted text of a refused message or edit, and the reason. */
export const refusedTextKeyPrefix = (peerUserId: string) => `chat.refused_text.${peerUserId}.`

/** The lifetime of new messages in the chat, in seconds. */
export const privateChatTtlSettingKey = (peerUserId: string) =>
  `chat.private.security.${peerUserId}.ttl_seconds`

/** The peers to whom the account cannot write, because of a block or a deletion: as JSON, by the peer's id. */
export const obstaclesSettingKey = 'presence.obstacles'

/** Two key versions as JSON. Set while another device has changed the account's key, and this one has the old key. */
export const pendingRecoverySettingKey = 'identity.pending_recovery.version_pair'

/**
 * A random id for the account's data in this database. The server gets it together with local ids, because local ids
 * are valid only in this database.
 */
export const databaseNamespaceSettingKey = 'chat.database.namespace'

/** "true" once the device has fetched the whole list of conversations. */
export const chatListSyncedSettingKey = 'chat.list.server_sync_completed'

/** Followed by the local id of a message that was deleted before the server had confirmed it. Stores the receiver. */
export const takenBackKeyPrefix = 'chat.taken_back.'

/** Followed by the local id of a message whose file is not uploaded yet. */
export const unfinishedUploadKeyPrefix = 'chat.unfinished_upload.'
