import type { PrivateFiles, PrivatePath } from './private_files'

const folder = 'drafts'
const longestWriting = 60 * 60 * 1000

/** Returns a temporary path. A file is written there first, and then renamed to its final path. */
export function newDraft(): PrivatePath {
  return `${folder}/${crypto.randomUUID()}`
}

/** Deletes drafts that crashes have left behind, but none of the last hour: a worker may still be writing them. */
export async function deleteAbandonedDrafts(files: PrivateFiles): Promise<void> {
  for (const name of await files.list(folder)) {
    const draft = `${folder}/${name}`
    const content = await files.readBlob(draft)
    const writtenAt = content instanceof File ? content.lastModified : 0
    if (writtenAt < Date.now() - longestWriting) await files.delete(draft)
  }
}
