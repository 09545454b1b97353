import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** The stored data of the services: named tables in memory, which are also written to a file if a folder is given. */
export class State {
  private readonly tables = new Map<string, Map<string, unknown>>()
  private timer: NodeJS.Timeout | undefined
  /** Once closed, the state is not written any more. */
  isClosed = false
  /** In milliseconds: how long changes wait until they are written. Longer if the last writing was slow. */
  private pause = 100

  constructor(
    private readonly folder?: string,
    private stored = folder === undefined ? '' : readIfThere(join(folder, 'state.json')),
  ) {
    if (stored === '') return
    const tables: Record<string, [string, unknown][]> = JSON.parse(stored)
    for (const [name, rows] of Object.entries(tables)) this.tables.set(name, new Map(rows))
  }

  /** Returns a table. Its records must be plain data and may be changed in place. `first` fills a new table. */
  table<T>(name: string, first: Iterable<readonly [string, T]> = []): Map<string, T> {
    const table = this.tables.get(name) ?? new Map(first)
    this.tables.set(name, table)
    // The cast is safe: a name is used for one type of records, and only the services write to the file.
    return table as Map<string, T>
  }

  /** Writes the state after a short pause, so that a burst of requests is written only once. */
  saveSoon() {
    if (this.folder === undefined || this.isClosed) return
    this.timer ??= setTimeout(() => this.save(), this.pause)
  }

  /** Writes the state for the last time, and returns it for the next start. Later changes are lost. */
  close(): string {
    const text = this.save()
    this.isClosed = true
    return text
  }

  private save(): string {
    clearTimeout(this.timer)
    this.timer = undefined
    const started = performance.now()
    const text = JSON.stringify(Object.fromEntries([...this.tables].map(([name, rows]) => [name, [...rows]])))
    if (this.folder === undefined || text === this.stored) return text
    mkdirSync(this.folder, { recursive: true })
    // Written to a new file first, which then replaces the old one: a crash in between leaves the earlier state intact.
    writeFileSync(join(this.folder, 'state.json.new'), text)
    renameSync(join(this.folder, 'state.json.new'), join(this.folder, 'state.json'))
    this.stored = text
    this.pause = Math.max(100, 10 * (performance.now() - started))
    return text
  }
}

function readIfThere(file: string): string {
  try {
    return readFileSync(file, 'utf8')
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return ''
    throw error
  }
}
