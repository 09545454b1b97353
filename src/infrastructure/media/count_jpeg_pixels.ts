import { concatBytes } from '@/platform/files/bytes'

/** Marker, length, bits of a colour, height, width, number of colours. */
const headLength = 10

/**
 * How many pixels a JPEG unfolds to; 0 for what is none. Browsers do not tell: they call a photo smaller than it is
 * when it claims to be finer. Its size can stand anywhere, but nothing else in such a file looks like it.
 */
export async function countJpegPixels(content: AsyncIterable<Uint8Array>): Promise<number> {
  let most = 0
  let isJpeg: boolean | undefined
  let rest = new Uint8Array()
  for await (const piece of content) {
    const bytes = concatBytes(rest, piece)
    rest = bytes.slice(1 - headLength)
    if (bytes.length < headLength) continue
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
