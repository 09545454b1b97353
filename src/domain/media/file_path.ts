import { deviceTime } from '@/platform/calendar/device_time'
import type { PrivatePath } from '@/platform/files/private_files'
import type { FileType } from './file_type'

/** Where a media file lies in the private storage of this device. */
export type FilePath = PrivatePath

/**
 * Matches names that are not safe as a file name, either in some file system or for programs that parse paths, and the
 * names of temporary files.
 */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to refuse
const unsafeName = /^$|[. ]$|\.temp$|[\\/:<>|?*"\u0000-\u001f\u007f]/i
const safeOwner = /^[a-zA-Z0-9_-]+$/

/**
 * Returns the path of a file that a user sends or has sent. Its name is the same on every device. Returns null if the
 * name, which the sender has chosen, or the user's id is not safe in a path.
 */
export function userFilePath(ownerId: string, type: FileType, name: string): FilePath | null {
  const folder = userFolder(ownerId, type)
  return folder && pathOf(folder, name)
}

/** Returns the folder for the files that a user has sent. */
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

/** Returns the folder for the photos of a profile. */
export function profileFolder(userId: string): FilePath | null {
  return safeOwner.test(userId) ? `${profilesFolder}/${userId}` : null
}

/**
 * Returns the path for a picture or video of the training. Files of movements are shared by all accounts of this
 * device, so `ownerId` is null for them. Files of measurements belong to one account.
 */
export function workoutFilePath(ownerId: string | null, fileId: string): FilePath | null {
  const folder = ownerId === null ? sharedWorkoutFolder : workoutFolder(ownerId)
  return folder && pathOf(folder, fileId)
}

export const sharedWorkoutFolder: FilePath = 'workout'

export function workoutFolder(ownerId: string): FilePath | null {
  return safeOwner.test(ownerId) ? `users/workout/${ownerId}` : null
}

/**
 * Returns the path of a file that is not ready yet: it is being downloaded or recorded, or still has to be prepared for
 * sending.
 */
export function temporaryPath(path: FilePath): FilePath {
  return `${path}.temp`
}

/** Returns the final name of the file with this temporary name; null if the name is not a temporary one. */
export function nameWhenWhole(name: string): string | null {
  return /^(.+)\.temp$/.exec(name)?.[1] ?? null
}

/** Returns the path to which a file is encrypted, before the result replaces the plain file. */
export function sealedPath(path: FilePath): FilePath {
  return `${path}.sealed`
}

function pathOf(folder: string, name: string): FilePath | null {
  return unsafeName.test(name) ? null : `${folder}/${name}`
}

/** Returns a name for a new file, with the extension of the given name. */
export function createUniqueName(name: string, now = deviceTime()): string {
  const extension = /\.[a-z0-9]+$/i.exec(name)?.[0]
  if (extension === undefined) throw new RangeError('File name must contain an extension')
  const parts = [now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  const time = now.getFullYear() + parts.map((part) => String(part).padStart(2, '0')).join('')
  const digits = Array.from({ length: 4 }, () => Math.floor(Math.random() * 9)).join('')
  return `${time}_${digits}${extension}`
}
