interface Size {
  readonly width: number
  readonly height: number
}

/** The size that a WebP picture tells in its head; null for anything else, and for one that is not whole. */
export function webpSize(bytes: Uint8Array<ArrayBuffer>): Size | null {
  if (bytes.length < 30) return null
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const textAt = (offset: number) => String.fromCharCode(...bytes.subarray(offset, offset + 4))
  if (textAt(0) !== 'RIFF' || textAt(8) !== 'WEBP') return null
  if (view.getUint32(4, true) + 8 !== bytes.length) return null
  switch (textAt(12)) {
    case 'VP8 ':
      return { width: view.getUint16(26, true) & 0x3fff, height: view.getUint16(28, true) & 0x3fff }
    case 'VP8L': {
      const packed = view.getUint32(21, true)
      return { width: (packed & 0x3fff) + 1, height: ((packed >>> 14) & 0x3fff) + 1 }
    }
    case 'VP8X':
      return {
        width: (view.getUint32(24, true) & 0xffffff) + 1,
        height: (view.getUint32(26, true) >>> 8) + 1,
      }
    default:
      return null
  }
}
