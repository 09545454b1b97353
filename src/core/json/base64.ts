/*
 * Converts between bytes and base64, accepting only the exact text that encoding would produce.
 */
import { FormatException } from '@/core/exceptions/format_exception'

export function encodeBase64(bytes: Uint8Array): string {
  let binary = ''
  // `btoa` refuses characters above 255, so each byte becomes one character.
  for (const byte of bytes) binary += String.fromCharCode(byte)
  return btoa(binary)
}

export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  const binary = toBinary(text)
  // `atob` also accepts white space, missing padding and stray bits.
  if (binary === null || btoa(binary) !== text) throw new FormatException("Text doesn't contain base64")
  return Uint8Array.from(binary, (character) => character.charCodeAt(0))
}

/**
 * Null marks a failure, because an empty string is the valid result for empty input.
 */
function toBinary(text: string): string | null {
  try {
    return atob(text)
  } catch {
    return null
  }
}
