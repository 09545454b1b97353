import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { WorkoutDocumentDao } from './workout_document_dao'

it('deletes the sports profiles that earlier versions kept, and nothing else', async () => {
  const database = openMemoryAppDatabase()
  const documents = new WorkoutDocumentDao(database)
  const accountId = crypto.randomUUID()
  for (const key of ['sports-profile/sara/swimming', 'preview/a/b'])
    await documents.save(accountId, key, { key })
  await documents.deleteSportsProfiles()
  expect(await database.all('SELECT document_key FROM workout_local_documents')).toEqual([
    { document_key: 'preview/a/b' },
  ])
})
