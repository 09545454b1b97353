import { PrivateFileError, type PrivatePath } from './private_files'

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to refuse
const notAName = /^\.{0,2}$|[\\\u0000-\u001f\u007f]/

/** Splits a path into folders and name. Throws if the path could lead out of its folder or has an invalid name. */
export function splitPath(path: PrivatePath): { folders: string[]; name: string } {
  const folders = path.split('/')
  if (folders.some((segment) => notAName.test(segment))) {
    throw new PrivateFileError('invalid_path', `Not a path of a private file: ${JSON.stringify(path)}`)
  }
  const name = folders.pop() ?? ''
  return { folders, name }
}
