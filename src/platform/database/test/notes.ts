import type { Database } from '../database'
import { defineDatabaseWork } from '../database_work'
import type { Filled, Tables } from '../table'

export interface TestTables {
  notes: { id: Filled<number>; title: string | null; body: string | null; stars: Filled<number> }
  anything: { value: unknown }
  log: { note_id: number }
}

export const tables: Tables<TestTables> = {
  notes: {
    create: [
      'CREATE TABLE notes(id INTEGER PRIMARY KEY, title TEXT UNIQUE, body TEXT, stars INTEGER NOT NULL DEFAULT 0)',
    ],
    limits: { title: [2, 10], body: [0, 20] },
    hasFollowedRows: true,
  },
  anything: { create: ['CREATE TABLE anything(value)'] },
  log: {
    create: [
      'CREATE TABLE log(note_id INTEGER NOT NULL)',
      'CREATE TRIGGER log_deletion AFTER DELETE ON notes BEGIN INSERT INTO log VALUES(OLD.id); END',
    ],
  },
}

/** Adds notes with these titles and returns the number of all notes. */
export const addNotes = defineDatabaseWork(
  'addNotes',
  async (database: Database<TestTables>, titles: readonly string[]) => {
    for (const title of titles) await database.insert('notes', { title })
    return (await database.all('SELECT id FROM notes')).length
  },
)
