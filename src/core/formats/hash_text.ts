/**
 * The 32-bit FNV-1a hash over UTF-16 code units, in hexadecimal. Not secure: collisions are easy to create on purpose.
 */
export function hashText(text: string): string {
  let hash = 2166136261
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
  }
  return (hash >>> 0).toString(16).padStart(8, '0')
}
