import type { Subscription } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import { ValidationFailure } from '@/core/errors/failure'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import {
  type FilePath,
  nameWhenWhole,
  sealedPath,
  temporaryPath,
  userFilePath,
  userFolder,
  usersFolder,
} from '@/domain/media/file_path'
import { type MediaMessage, mediaMessageTypes } from '@/domain/media/media_message'
import type {
  RemovedFile,
  RemovedMedia,
  RemovedMediaRepository,
} from '@/domain/media/removed_media_repository'
import type { MessageFileServices } from './message_file_services'
import type { UnsentRecordings } from './unsent_recordings'

/**
 * Deletes the files of removed messages. Each removal leaves a note in the database, in the same transaction. A file
 * that cannot be deleted now is tried again with the next note, and at the next start. The start also deletes files
 * without a message, which remain if the application ends while a file is picked or recorded. A recording that the user
 * had already sent gets its message then.
 */
export class RemovedMediaCleaner {
  private news: readonly string[] | null = null
  private isCleaning = false

  constructor(
    private readonly removed: RemovedMediaRepository,
    private readonly recordings: UnsentRecordings,
    private readonly services: MessageFileServices,
  ) {}

  /** Must be called before a chat can be open: until then, no unfinished file is in use. */
  start(): Subscription {
    void this.services.guard.runBoundary(
      () => this.discardAbandoned(),
      'RemovedMediaCleaner.discardAbandoned',
    )
    return this.removed.watchAccounts().subscribe((accountIds) => {
      this.news = accountIds
      if (!this.isCleaning) void this.cleanUp()
    })
  }

  /** Deletes the files that no account on this device can need any more. Called after an account was deleted. */
  async discardUnknown(): Promise<void> {
    const { accounts, files } = this.services
    const senders = await this.removed.getSenders()
    for (const type of mediaMessageTypes) {
      for (const senderId of await files.list(usersFolder(type))) {
        const isKnown = senders.get(senderId)
        const folder = userFolder(senderId, type)
        if (folder === null || isKnown === false) continue
        if (isKnown === undefined) {
          await files.delete(folder)
          continue
        }
        const names = (await files.list(folder)).map((name) => nameWhenWhole(name) ?? name)
        const paths = names.map((name) => userFilePath(senderId, type, name)).filter((path) => path !== null)
        const find = () => this.withoutUsed(senderId, paths, { areAll: true })
        for (const path of (await AccountContext.run(accounts.currentUserId ?? '', find)) ?? []) {
          await this.delete(path)
        }
      }
    }
  }

  private async cleanUp(): Promise<void> {
    this.isCleaning = true
    while (this.news) {
      const accountIds = this.news
      this.news = null
      await this.cleanAll(accountIds)
    }
    this.isCleaning = false
  }

  private async cleanAll(accountIds: readonly string[]): Promise<void> {
    const { accounts, guard } = this.services
    for (const accountId of accountIds) {
      // The account has signed out: its notes wait until it is signed in again.
      if (!accounts.captureSession(accountId)) continue
      const work = () => this.clean(accountId)
      await AccountContext.run(accountId, () => guard.runBoundary(work, 'RemovedMediaCleaner.clean'))
    }
  }

  private async discardAbandoned(): Promise<void> {
    const ownerIds = this.services.accounts.accounts.map(({ userId }) => userId)
    const recordings = new Map(ownerIds.map((ownerId) => [ownerId, this.recordings.getAll(ownerId)]))
    const unfinished = await Promise.all(ownerIds.map((ownerId) => this.findUnfinished(ownerId)))
    for (const [index, ownerId] of ownerIds.entries()) {
      const paths = unfinished[index] ?? []
      const unused = await AccountContext.run(ownerId, () => this.withoutUsed(ownerId, paths))
      if (!unused) continue
      const recorded = new Set<FilePath | null>()
      for (const recording of recordings.get(ownerId) ?? []) {
        const path = userFilePath(ownerId, recording.media.type, recording.fileName)
        recorded.add(path)
        // If the file is in use, the recording already has its message.
        if (path && unused.includes(path)) await this.recordings.send(ownerId, recording)
        else await this.recordings.forget(ownerId, recording.fileName)
      }
      for (const path of unused) if (!recorded.has(path)) await this.delete(path)
    }
  }

  private async findUnfinished(ownerId: string): Promise<FilePath[]> {
    const found = mediaMessageTypes.map(async (type) => {
      const folder = userFolder(ownerId, type)
      const names = folder === null ? [] : await this.services.files.list(folder)
      return names.map(nameWhenWhole).map((name) => name && userFilePath(ownerId, type, name))
    })
    return (await Promise.all(found)).flat().filter((path) => path !== null)
  }

  private async clean(accountId: string): Promise<void> {
    const { guard, operations } = this.services
    for (let after = 0; ; ) {
      const page = await this.removed.getRemoved(accountId, after)
      for (const entry of page) {
        const discarded = guard.runBoundary(() => this.discard(entry), 'RemovedMediaCleaner.discard')
        // The other files do not wait for a cancelled transfer to stop: copying a large video can take minutes.
        if (!operations.usesFiles(entry.localId)) await discarded
      }
      const last = page.at(-1)
      if (!last) return
      after = last.localId
    }
  }

  private async discard(entry: RemovedMedia): Promise<void> {
    const { localId, message } = entry
    await this.services.operations.cancel(localId)
    const isExpired = message.expiresAt !== null && message.expiresAt <= this.services.time.now()
    const files = entry.files ?? (await this.findFiles(entry, isExpired))
    const paths = files && pathsOf(message, files)
    // Another account on this device may have the same message. If it has expired, the other account keeps the file. If
    // it was deleted, the file is deleted here too, because the other account can download it again.
    const unused =
      paths && isExpired ? await this.withoutUsed(message.senderId, paths, { removed: message }) : paths
    if (!unused) return
    for (const path of unused) await this.delete(path)
    await this.removed.acknowledge(entry)
  }

  /** Returns the files that the message describes; null while the description cannot be decrypted. */
  private async findFiles(entry: RemovedMedia, localOnly: boolean): Promise<readonly RemovedFile[] | null> {
    const description = await this.services.descriptions.read(entry.message, { localOnly })
    // A message that describes no file never had one.
    if (!description.ok) return description.failure instanceof ValidationFailure ? [] : null
    const files = filesOf(description.value)
    await this.removed.rememberFiles(entry, files)
    return files
  }

  /** Returns the paths that no existing message of their sender uses; null if that cannot be determined yet. */
  private async withoutUsed(
    senderId: string,
    paths: readonly FilePath[],
    { removed, areAll = false }: { removed?: PrivateMessage; areAll?: boolean } = {},
  ): Promise<readonly FilePath[] | null> {
    const { descriptions } = this.services
    const unused = new Map(paths.map((path) => [path.toLowerCase(), path]))
    for (let after = 0; unused.size > 0; ) {
      const others = await this.removed.getReferences(senderId, after)
      if (removed && others.some((other) => isSame(other, removed))) return []
      for (const [index, media] of (await descriptions.readAll(others, { localOnly: true })).entries()) {
        const other = others[index]
        if (!other || (!media.ok && media.failure instanceof ValidationFailure)) continue
        // A sent message that cannot be decrypted is ignored: it may never open, and its file can be downloaded again.
        // But with `areAll`, its own file may be among the paths, and must not be deleted before the keys are there.
        if (!media.ok && !areAll && other.messageId !== null) continue
        if (!media.ok) return null
        for (const path of pathsOf(other, filesOf(media.value))) unused.delete(path.toLowerCase())
      }
      const last = others.at(-1)
      if (!last?.id) break
      after = last.id
    }
    return [...unused.values()]
  }

  private async delete(path: FilePath): Promise<void> {
    this.services.reporter.notifyDiscarded(path)
    for (const one of [path, temporaryPath(path), sealedPath(path)]) await this.services.files.delete(one)
  }
}

/** Whether `other` is another account's copy of the message. */
function isSame(other: PrivateMessage, { messageId, type }: PrivateMessage): boolean {
  return messageId !== null && other.messageId === messageId && other.type === type
}

function filesOf(media: MediaMessage): RemovedFile[] {
  const thumbnail = media.type === 'video' ? media.thumbnailOriginalUniqueName : null
  return [
    { type: media.type, name: media.originalUniqueName },
    ...(thumbnail ? [{ type: 'image', name: thumbnail } as const] : []),
  ]
}

function pathsOf({ senderId }: PrivateMessage, files: readonly RemovedFile[]): FilePath[] {
  return files.map(({ type, name }) => userFilePath(senderId, type, name)).filter((path) => path !== null)
}
