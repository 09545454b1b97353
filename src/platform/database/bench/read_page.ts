import '@/platform/async_context/install'
import { Database } from '../database'
import { startDatabaseWorker } from '../test/start_database_worker'
import { Transactions } from '../transactions'
import { WorkerConnection } from '../worker_connection'
import { conversation, fill, pageSize, positionOf, schema, tables } from './message_table'

/** Measures the milliseconds for reading one page of messages: through our database layer, and with SQLite alone. */
export async function measure(): Promise<{ layer: number; bare: number }> {
  const database = new Database(
    new Transactions(new WorkerConnection({ fileName: 'bench', schema }, startDatabaseWorker())),
    tables,
  )
  await database.run(fill)
  const bareEngine = new Worker(new URL('./bare_engine.ts', import.meta.url), { type: 'module' })

  const layer: number[] = []
  const bare: number[] = []
  for (let n = 0; n < 2000; n++) {
    const start = performance.now()
    const page = await database.all(
      'SELECT * FROM messages WHERE conversation=? AND position<? ORDER BY position DESC LIMIT ?',
      [conversation, positionOf(n), pageSize],
    )
    layer.push(page.length === pageSize ? performance.now() - start : Number.NaN)
    bare.push(
      await new Promise((resolve) => {
        bareEngine.onmessage = ({ data }) => resolve(data)
        bareEngine.postMessage(n)
      }),
    )
  }
  return { layer: undisturbed(layer), bare: undisturbed(bare) }
}

/** Returns the time at the first percentile: that is how long a reading takes while the computer does nothing else. */
function undisturbed(times: number[]): number {
  return times.sort((a, b) => a - b)[Math.floor(times.length / 100)] ?? Number.NaN
}
