import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** What the services remember: named tables, in memory, and in a file when a folder is given. */
export class State {
  private readonly tables = new Map<string, Map<string, unknown>>()
  private timer: NodeJS.Timeout | undefined
  /** Nothing is kept any more. */
  isClosed = false
  /** Milliseconds between two writings; a large state is written less often. */
  private pause = 100

  constructor(
    private readonly folder?: string,
    private stored = folder === undefined ? '' : readIfThere(join(folder, 'state.json')),
  ) {
    if (stored === '') return
    const tables: Record<string, [string, unknown][]> = JSON.parse(stored)
    for (const [name, rows] of Object.entries(tables)) this.tables.set(name, new Map(rows))
  }

  /** The table of this name. Its records are plain data and may be changed in place; `first` fills a new table. */
  table<T>(name: string, first: Iterable<readonly [string, T]> = []): Map<string, T> {
    const table = this.tables.get(name) ?? new Map(first)
    this.tables.set(name, table)
    // One name belongs to one service, and the file holds only what that service put there.
    return table as Map<string, T>
  }

  /** Called after every request: a burst of them is written once. */
  saveSoon() {
    if (this.folder === undefined || this.isClosed) return
    this.timer ??= setTimeout(() => this.save(), this.pause)
  }

  /** What the next program with this state finds; nothing that happens here later gets into it. */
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
    // Renamed into place, so that a program stopped while writing leaves the earlier state whole.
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
