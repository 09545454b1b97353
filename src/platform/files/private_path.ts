import { PrivateFileError, type PrivatePath } from './private_files'

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to refuse
const notAName = /^\.{0,2}$|[\\\u0000-\u001f\u007f]/

/** The segments of a path; one that could lead elsewhere, or that no file can have, is refused. */
export function splitPath(path: PrivatePath): { folders: string[]; name: string } {
  const folders = path.split('/')
  if (folders.some((segment) => notAName.test(segment))) {
    throw new PrivateFileError('invalid_path', `Not a path of a private file: ${JSON.stringify(path)}`)
  }
  const name = folders.pop() ?? ''
  return { folders, name }
}
