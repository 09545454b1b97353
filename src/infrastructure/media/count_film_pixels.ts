import { EncodedPacketSink, type InputVideoTrack } from 'mediabunny'
import { wait } from '@/platform/promises/wait'

/** Then the page has its turn. */
const picturesAtOnce = 50

/** The two forms in which films are sent. Their head says how long the lengths of pieces are, and holds the first ones. */
const forms = {
  avc: { lengthAt: 4, piecesOf: avcPieces, readPixels: readAvcPixels },
  hevc: { lengthAt: 21, piecesOf: hevcPieces, readPixels: readHevcPixels },
}

/**
 * How many pixels the largest picture of a film has. Players go by what stands in the film itself, at its beginning or
 * at any later place, whatever its file says. Without end for a film of another form.
 */
export async function countFilmPixels(track: InputVideoTrack): Promise<number> {
  const codec = await track.getCodec()
  const description = (await track.getDecoderConfig())?.description
  if ((codec !== 'avc' && codec !== 'hevc') || !description) return Number.POSITIVE_INFINITY
  const { lengthAt, piecesOf, readPixels } = forms[codec]
  const head = ArrayBuffer.isView(description)
    ? new Uint8Array(description.buffer, description.byteOffset, description.byteLength)
    : new Uint8Array(description)
  let most = 0
  const look = (piece: Uint8Array) => {
    most = Math.max(most, readPixels(piece))
  }
  for (const piece of piecesOf(head)) look(piece)
  const lengthOfLength = ((head[lengthAt] ?? 0) & 3) + 1
  let seen = 0
  for await (const { data } of new EncodedPacketSink(track).packets()) {
    if (++seen % picturesAtOnce === 0) await wait(0)
    for (let at = 0; at + lengthOfLength < data.length; ) {
      const start = at + lengthOfLength
      const length = numberAt(data, at, lengthOfLength)
      look(data.subarray(start, start + length))
      at = start + length
    }
  }
  return most
}

function avcPieces(head: Uint8Array): Iterable<Uint8Array> {
  return listOf(head, 6, (head[5] ?? 0) & 31)
}

function* hevcPieces(head: Uint8Array): Generator<Uint8Array> {
  for (let at = 23; at < head.length; ) at = yield* listOf(head, at + 3, numberAt(head, at + 1, 2))
}

/** Answers where the list ends. */
function* listOf(head: Uint8Array, start: number, count: number): Generator<Uint8Array, number> {
  let at = start
  for (let left = count; left > 0 && at < head.length; left--) {
    const end = at + 2 + numberAt(head, at, 2)
    yield head.subarray(at + 2, end)
    at = end
  }
  return at
}

function numberAt(bytes: Uint8Array, at: number, length: number): number {
  return bytes.subarray(at, at + length).reduce((number, byte) => number * 256 + byte, 0)
}

/** Those in which the form of the colours is told. */
const colourProfiles = [100, 110, 122, 244, 44, 83, 86, 118, 128, 138, 144]

/** 0 for a piece that tells no size. */
function readAvcPixels(piece: Uint8Array): number {
  if (((piece[0] ?? 0) & 31) !== 7) return 0
  const bits = new Bits(piece.subarray(1))
  const profile = bits.read(8)
  bits.skip(16)
  bits.readNumber()
  if (colourProfiles.includes(profile)) {
    const colours = bits.readNumber()
    if (colours === 3) bits.skip(1)
    bits.readNumber()
    bits.readNumber()
    bits.skip(1)
    if (bits.read(1))
      for (let list = 0; list < (colours === 3 ? 12 : 8); list++) skipScales(bits, list < 6 ? 16 : 64)
  }
  bits.readNumber()
  const order = bits.readNumber()
  if (order === 0) bits.readNumber()
  if (order === 1) {
    bits.skip(1)
    bits.readNumber()
    bits.readNumber()
    for (let left = bits.readNumber(); left > 0 && !bits.isAtEnd; left--) bits.readNumber()
  }
  bits.readNumber()
  bits.skip(1)
  const [width, height] = [bits.readNumber() + 1, bits.readNumber() + 1]
  // Of half pictures it takes two.
  return width * 16 * height * 16 * (bits.read(1) ? 1 : 2)
}

function skipScales(bits: Bits, count: number): void {
  if (!bits.read(1)) return
  let last = 8
  for (let left = count; left > 0; left--) {
    const step = bits.readNumber()
    last = (last + (step % 2 ? (step + 1) / 2 : -step / 2)) & 255
    if (last === 0) return
  }
}

/** 0 for a piece that tells no size. */
function readHevcPixels(piece: Uint8Array): number {
  if ((((piece[0] ?? 0) >> 1) & 63) !== 33) return 0
  const bits = new Bits(piece.subarray(2))
  bits.skip(4)
  const layers = bits.read(3)
  bits.skip(1 + 96)
  const told = Array.from({ length: layers }, () => (bits.read(1) ? 88 : 0) + (bits.read(1) ? 8 : 0))
  if (layers > 0) bits.skip(2 * (8 - layers))
  for (const length of told) bits.skip(length)
  bits.readNumber()
  if (bits.readNumber() === 3) bits.skip(1)
  return bits.readNumber() * bits.readNumber()
}

class Bits {
  private readonly bytes: Uint8Array
  private at = 0

  constructor(piece: Uint8Array) {
    // After two zeros stands a three that means nothing.
    this.bytes = piece.filter(
      (byte, at) => byte !== 3 || at < 2 || piece[at - 1] !== 0 || piece[at - 2] !== 0,
    )
  }

  get isAtEnd(): boolean {
    return this.at >= this.bytes.length * 8
  }

  skip(count: number): void {
    this.at += count
  }

  read(count: number): number {
    let number = 0
    for (let left = count; left > 0; left--, this.at++) {
      number = number * 2 + (((this.bytes[this.at >> 3] ?? 0) >> (7 - (this.at & 7))) & 1)
    }
    return number
  }

  /** Written with as many zeros before it as it has further digits. */
  readNumber(): number {
    let zeros = 0
    while (!this.isAtEnd && this.read(1) === 0) zeros++
    return 2 ** zeros - 1 + this.read(zeros)
  }
}
