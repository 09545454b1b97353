import '@/platform/async_context/install'
import { ChatDao } from '@/infrastructure/chat/chats/chat_dao'
import { openAppDatabase } from '../open_app_database'
import { startDatabaseWorker } from '../start_database_worker'
import { time, undisturbed } from './timing'

/** The accounts, each with the number of its chats. */
const accounts = [
  { accountId: 'm'.repeat(36), count: 5000 },
  { accountId: 'f'.repeat(36), count: 50 },
] as const

const preview = JSON.stringify({ value: 'x'.repeat(200), encryptionType: 'e2ee', type: 'text' })

const fill = accounts.map(
  ({ accountId, count }) => `
    WITH RECURSIVE counted(n) AS (SELECT 1 UNION ALL SELECT n+1 FROM counted WHERE n<${count})
    INSERT INTO chats(user_account_id,peer_id,type,last_message_id,head_message_id,head_order_key,last_message,
      last_message_status,name,last_message_time_millis)
    SELECT '${accountId}',printf('%036d',n),0,'','',unhex(printf('11ee0%011x8080808080808080',n)),'${preview}',2,'',n
    FROM counted`,
)

/** Returns times in milliseconds. Both accounts are measured in turns, so that they run under the same conditions. */
export async function measure() {
  const database = openAppDatabase(startDatabaseWorker())
  for (const statement of fill) await database.run(statement)
  const chats = new ChatDao(database)
  const times = { first: [[], []] as number[][], middle: [[], []] as number[][] }
  for (let round = 0; round < 600; round++) {
    for (const [i, { accountId, count }] of accounts.entries()) {
      // Reads from another position each time, because users do not read the same page repeatedly.
      const n = count / 2 + (round % 15)
      const before = { peerId: String(n).padStart(36, '0'), lastMessageTime: n, hasPendingDelivery: false }
      times.first[i]?.push(await time(() => chats.getPageForUser(accountId)))
      times.middle[i]?.push(await time(() => chats.getPageForUser(accountId, before)))
    }
  }
  return { first: times.first.map(undisturbed), middle: times.middle.map(undisturbed) }
}
