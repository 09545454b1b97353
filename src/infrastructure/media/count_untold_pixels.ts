import { concatBytes } from '@/platform/files/bytes'

/**
 * How many bytes of a JPEG's size segment are read: marker, length, bits per colour, height, width, number of colours.
 */
const headLength = 10

/**
 * Returns how many pixels a picture may really have, for formats whose size browsers may report too small; 0 for all
 * others.
 * - JPEG: browsers report a smaller size if the metadata claims a higher resolution. The real size can be anywhere in
 *   the file, but nothing else looks like it, so the largest one that is found counts.
 * - AVIF, and other formats that begin with an `ftyp` box: browsers trust the size in the header, although the picture
 *   can be larger. So the result is infinite.
 */
export async function countUntoldPixels(content: AsyncIterable<Uint8Array>): Promise<number> {
  let most = 0
  let isJpeg: boolean | undefined
  let rest = new Uint8Array()
  for await (const piece of content) {
    const bytes = concatBytes(rest, piece)
    rest = bytes.slice(1 - headLength)
    if (bytes.length < headLength) continue
    if (isJpeg === undefined && new TextDecoder('latin1').decode(bytes.subarray(4, 8)) === 'ftyp') {
      return Number.POSITIVE_INFINITY
    }
    isJpeg ??= bytes[0] === 0xff && bytes[1] === 0xd8
    if (!isJpeg) return 0
    const view = new DataView(bytes.buffer)
    for (let at = bytes.indexOf(0xff); at >= 0 && at + headLength <= bytes.length; ) {
      const colours = view.getUint8(at + 9)
      const isSize =
        view.getUint8(at + 1) >> 4 === 0xc &&
        view.getUint16(at + 2) === 8 + 3 * colours &&
        view.getUint8(at + 4) === 8 &&
        colours <= 4
      if (isSize) most = Math.max(most, view.getUint16(at + 5) * view.getUint16(at + 7))
      at = bytes.indexOf(0xff, at + 1)
    }
  }
  return most
}
