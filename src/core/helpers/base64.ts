/*
 * Converts bytes to base64 and back through a string with one character per byte, the form that
 * `btoa` and `atob` use.
 */
import { FormatException } from '@/core/exceptions/format_exception'

export function encodeBase64(bytes: Uint8Array): string {
  let binary = ''
  for (const byte of bytes) binary += String.fromCharCode(byte)
  return btoa(binary)
}

export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  try {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
  } catch {
    throw new FormatException("Text doesn't contain base64")
  }
}
