import { type WorkoutMediaCopy, WorkoutMediaCopyStore } from '@/domain/workout/media/workout_media_copy'
import type { WorkoutMediaDao } from './workout_media_dao'

const shared = 'shared'

export class WorkoutMediaCopyStoreImpl extends WorkoutMediaCopyStore {
  constructor(private readonly dao: WorkoutMediaDao) {
    super()
  }

  async read(ownerId: string | null, fileId: string): Promise<WorkoutMediaCopy | null> {
    const row = await this.dao.readDownload(ownerId ?? shared, fileId)
    return row && { size: row.size, version: row.version, complete: row.complete === 1 }
  }

  saveIfAbsent(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void> {
    return this.dao.saveDownloadIfAbsent(rowOf(ownerId, fileId, copy))
  }

  save(ownerId: string | null, fileId: string, copy: WorkoutMediaCopy): Promise<void> {
    return this.dao.saveDownload(rowOf(ownerId, fileId, copy))
  }
}

const rowOf = (ownerId: string | null, fileId: string, copy: WorkoutMediaCopy) => ({
  account_id: ownerId ?? shared,
  file_id: fileId,
  ...copy,
})
