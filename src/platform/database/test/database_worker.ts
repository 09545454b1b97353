import { Database } from '../database'
import { serveDatabase } from '../serve_database'
import { addNotes, tables } from './notes'

serveDatabase(async () => ({
  open: (statements) => new Database(statements, tables),
  work: [addNotes],
}))
