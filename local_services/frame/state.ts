import { mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** What the services remember: named tables, in memory, and in a file when a folder is given. */
export class State {
  private readonly tables = new Map<string, Map<string, unknown>>()
  private timer: NodeJS.Timeout | undefined
  private stored = ''

  constructor(private readonly folder?: string) {
    if (folder === undefined) return
    this.stored = readIfThere(join(folder, 'state.json'))
    if (this.stored === '') return
    const tables: Record<string, [string, unknown][]> = JSON.parse(this.stored)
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
    if (this.folder === undefined) return
    this.timer ??= setTimeout(() => this.save(), 100)
  }

  save() {
    clearTimeout(this.timer)
    this.timer = undefined
    if (this.folder === undefined) return
    const text = JSON.stringify(Object.fromEntries([...this.tables].map(([name, rows]) => [name, [...rows]])))
    if (text === this.stored) return
    mkdirSync(this.folder, { recursive: true })
    // Renamed into place, so that a program stopped while writing leaves the earlier state whole.
    writeFileSync(join(this.folder, 'state.json.new'), text)
    renameSync(join(this.folder, 'state.json.new'), join(this.folder, 'state.json'))
    this.stored = text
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
