import '@/platform/async_context/install'
import { MessagePageDao } from '@/infrastructure/chat/messages/message_page_dao'
import { storeReceived } from '@/infrastructure/chat/messages/message_work'
import type { SqlValue } from '@/platform/database/connection'
import { MemoryConnection } from '@/platform/database/memory_connection'
import { Transactions } from '@/platform/database/transactions'
import { AppDatabase, appSchema } from '../app_database'
import { openAppDatabase } from '../open_app_database'
import { startDatabaseWorker } from '../start_database_worker'
import type { Statements } from './bare_engine'
import { accountId, chats, fill, receivedMessages } from './many_messages'
import { time, undisturbed } from './timing'

const now = 1_800_000_000_000

/** An in-memory database that records the statements it executes. */
class Recorder extends MemoryConnection {
  statements: (readonly [string, readonly SqlValue[]])[] = []

  override execute(sql: string, values: readonly SqlValue[], transaction?: number) {
    if (sql !== 'COMMIT') this.statements.push([sql, values])
    return super.execute(sql, values, transaction)
  }
}

/**
 * Returns times in milliseconds. The two values of a pair are measured in turns, so that they run under the same
 * conditions.
 */
export async function measure() {
  const database = openAppDatabase(startDatabaseWorker())
  for (const statement of fill) await database.run(statement)
  return { ...(await measurePages(database)), ...(await measureStoring(database)) }
}

async function measurePages(database: AppDatabase) {
  const pages = new MessagePageDao(database)
  const times = { newest: [[], []] as number[][], middle: [[], []] as number[][] }
  const middles = [chats[0].count / 2, chats[0].count + chats[1].count / 2]
  for (let round = 0; round < 600; round++) {
    for (const [i, { peerId }] of chats.entries()) {
      const conversation = { accountId, peerId }
      const read = (beforeLocalId: number | null) => pages.getMessages(conversation, now, { beforeLocalId })
      times.newest[i]?.push(await time(() => read(null)))
      // Reads from another position each time, because users do not read the same page repeatedly.
      times.middle[i]?.push(await time(() => read((middles[i] ?? 0) + (round % 60))))
    }
  }
  return { newest: times.newest.map(undisturbed), middle: times.middle.map(undisturbed) }
}

async function measureStoring(database: AppDatabase) {
  const recorder = new Recorder(appSchema)
  const recorded = new AppDatabase(new Transactions(recorder))
  const bareEngine = new Worker(new URL('./bare_engine.ts', import.meta.url), { type: 'module' })
  const runBare = (statements: Statements) =>
    new Promise<number>((resolve) => {
      bareEngine.onmessage = ({ data }) => resolve(data)
      bareEngine.postMessage(statements)
    })
  const layer: number[] = []
  const bare: number[] = []
  for (let round = 0; round < 60; round++) {
    const input = { input: receivedMessages(round), now }
    layer.push(await time(() => database.perform(storeReceived, input)))
    recorder.statements = []
    await recorded.perform(storeReceived, input)
    bare.push(await runBare(recorder.statements))
  }
  return { layer: undisturbed(layer), bare: undisturbed(bare), statements: recorder.statements.length }
}
