import { deviceTime } from '@/platform/calendar/device_time'
import type { PrivatePath } from '@/platform/files/private_files'
import type { FileType } from './file_type'

/** Where a media file lies in the private storage of this device. */
export type FilePath = PrivatePath

/** What no file system, or no program that reads paths, can be trusted with as the name of one plain file. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to refuse
const unsafeName = /^$|[. ]$|\.temp$|[\\/:<>|?*"\u0000-\u001f\u007f]/i
const safeOwner = /^[a-zA-Z0-9_-]+$/

/**
 * A file that a user has sent, under the same name on every device. The name comes from that user: null for one
 * that is no plain name, which is as good as no file.
 */
export function userFilePath(ownerId: string, type: FileType, name: string): FilePath | null {
  const folder = userFolder(ownerId, type)
  return folder && pathOf(folder, name)
}

/** Where the files lie that a user has sent. */
export function userFolder(ownerId: string, type: FileType): FilePath | null {
  return safeOwner.test(ownerId) ? `${usersFolder(type)}/${ownerId}` : null
}

/** Holds a folder for each user. */
export const usersFolder = (type: FileType): FilePath => `users/files/${type}`

/** Holds a folder for each user. */
export const profilesFolder: FilePath = 'users/profile'

export function profileFilePath(userId: string, name: string): FilePath | null {
  const folder = profileFolder(userId)
  return folder && pathOf(folder, name)
}

/** Where the photos of a profile lie. */
export function profileFolder(userId: string): FilePath | null {
  return safeOwner.test(userId) ? `${profilesFolder}/${userId}` : null
}

/**
 * The copy of a picture or video of the training. Those of movements are there for all accounts of this device, which
 * `null` stands for; those of measurements belong to one.
 */
export function workoutFilePath(ownerId: string | null, fileId: string): FilePath | null {
  const folder = ownerId === null ? sharedWorkoutFolder : workoutFolder(ownerId)
  return folder && pathOf(folder, fileId)
}

export const sharedWorkoutFolder: FilePath = 'workout'

export function workoutFolder(ownerId: string): FilePath | null {
  return safeOwner.test(ownerId) ? `users/workout/${ownerId}` : null
}

/** Where a file stands until it is whole: while it is downloaded, recorded or still as it was picked. */
export function temporaryPath(path: FilePath): FilePath {
  return `${path}.temp`
}

/** What the file at a temporary path will be called; null for the name of another file. */
export function nameWhenWhole(name: string): string | null {
  return /^(.+)\.temp$/.exec(name)?.[1] ?? null
}

/** Where a file is sealed before it takes the place of the plain one. */
export function sealedPath(path: FilePath): FilePath {
  return `${path}.sealed`
}

function pathOf(folder: string, name: string): FilePath | null {
  return unsafeName.test(name) ? null : `${folder}/${name}`
}

/** A name for a new file, with the extension of the given one. */
export function createUniqueName(name: string, now = deviceTime()): string {
  const extension = /\.[a-z0-9]+$/i.exec(name)?.[0]
  if (extension === undefined) throw new RangeError('File name must contain an extension')
  const parts = [now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  const time = now.getFullYear() + parts.map((part) => String(part).padStart(2, '0')).join('')
  const digits = Array.from({ length: 4 }, () => Math.floor(Math.random() * 9)).join('')
  return `${time}_${digits}${extension}`
}
