import type { PrivateFiles, PrivatePath } from './private_files'

const folder = 'drafts'
const longestWriting = 60 * 60 * 1000

/** Where a file is written before it takes its place, or that of an old one. */
export function newDraft(): PrivatePath {
  return `${folder}/${crypto.randomUUID()}`
}

/** Deletes what crashes left behind; a younger draft may still be in the hands of another worker. */
export async function deleteAbandonedDrafts(files: PrivateFiles): Promise<void> {
  for (const name of await files.list(folder)) {
    const draft = `${folder}/${name}`
    const content = await files.readBlob(draft)
    const writtenAt = content instanceof File ? content.lastModified : 0
    if (writtenAt < Date.now() - longestWriting) await files.delete(draft)
  }
}
