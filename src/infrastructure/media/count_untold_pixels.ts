import { concatBytes } from '@/platform/files/bytes'

/** Marker, length, bits of a colour, height, width, number of colours. */
const headLength = 10

/**
 * How many pixels a picture can unfold to where browsers do not tell; 0 for all others. They call a JPEG smaller than it
 * is when it claims to be finer: its size can stand anywhere, but nothing else in such a file looks like it. And they
 * believe the box in which an AVIF names its size, though the picture need not follow it.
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
