import { readFile } from 'node:fs/promises'
import { BufferTarget, EncodedPacket, EncodedVideoPacketSource, Mp4OutputFormat, Output } from 'mediabunny'
import { expect, it } from 'vitest'
import { isPlayable } from './video_file'

const numbers = (...values: number[]) =>
  values.map((value) => (value + 1).toString(2)).map((digits) => '0'.repeat(digits.length - 1) + digits)

/** What tells players how large the pictures are that follow. */
function sizePiece(side: number): number[] {
  const bits = [...numbers(0, 0, 2, 1), '0', ...numbers(side / 16 - 1, side / 16 - 1), '1100', '1'].join('')
  const bytes = bits.match(/.{1,8}/g) ?? []
  return [0x67, 66, 0xc0, 0x3e, ...bytes.map((byte) => Number.parseInt(byte.padEnd(8, '0'), 2))]
}

interface Sides {
  /** What the file says. */
  told: number
  /** What the film says at its beginning, and after a second. */
  first: number
  later: number
}

async function film({ told, first, later }: Sides): Promise<Uint8Array> {
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const source = new EncodedVideoPacketSource('avc')
  output.addVideoTrack(source)
  await output.start()
  const head = sizePiece(first)
  const description = new Uint8Array([1, 66, 0xc0, 0x3e, 0xff, 0xe1, 0, head.length, ...head, 1, 0, 1, 0x68])
  const decoderConfig = { codec: 'avc1.42c03e', codedWidth: told, codedHeight: told, description }
  const picture = [0, 0, 0, 2, 0x65, 0x88]
  const change = sizePiece(later)
  const last = [0, 0, 0, change.length, ...change, ...picture]
  await source.add(new EncodedPacket(new Uint8Array(picture), 'key', 0, 1), { decoderConfig })
  await source.add(new EncodedPacket(new Uint8Array(last), 'delta', 1, 1))
  await output.finalize()
  return new Uint8Array(output.target.buffer ?? [])
}

/** Newer phones film in the form in which they take photos. */
async function newerFilm(): Promise<Uint8Array> {
  const photo = await readFile(new URL('./test/half_blue_half_red.heic', import.meta.url))
  const at = photo.indexOf('hvcC')
  const description = new Uint8Array(photo.subarray(at + 4, at - 4 + photo.readUInt32BE(at - 4)))
  const decoderConfig = { codec: 'hvc1.1.6.L93.B0', codedWidth: 96, codedHeight: 64, description }
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const source = new EncodedVideoPacketSource('hevc')
  output.addVideoTrack(source)
  await output.start()
  await source.add(new EncodedPacket(new Uint8Array([0, 0, 0, 2, 0x26, 1]), 'key', 0, 1), { decoderConfig })
  await output.finalize()
  return new Uint8Array(output.target.buffer ?? [])
}

const small = { told: 64, first: 64, later: 64 }
const large = 12_288
const seen = (name: string) =>
  readFile(new URL(`../../../local_services/people/videos/${name}`, import.meta.url))

it.each<[what: string, file: () => Promise<Uint8Array>, type: 'video' | 'voice', isPlayable: boolean]>([
  ['film of a camera', () => seen('curl.mp4'), 'video', true],
  ['film of a newer phone', newerFilm, 'video', true],
  ['small film', () => film(small), 'video', true],
  ['film that would take gigabytes', () => film({ told: large, first: large, later: large }), 'video', false],
  ['film that is larger than its file says', () => film({ ...small, first: large }), 'video', false],
  ['film that becomes larger', () => film({ ...small, later: large }), 'video', false],
  ['film that is a picture as well', async () => asPicture(await film(small)), 'video', false],
  ['voice', async () => new Uint8Array([0xff, 0xf1, 0x50, 0x80, 2, 0x1f, 0xfc, 0]), 'voice', true],
  ['voice', async () => new Uint8Array([0xff, 0xf1, 0x50, 0x80, 2, 0x1f, 0xfc, 0]), 'video', false],
  ['film', () => film(small), 'voice', false],
])('what has come is looked at before it plays: a %s', async (_, file, type, expected) => {
  const content = await file()
  const read = async (start: number, end: number) => content.slice(start, end)
  expect(await isPlayable({ size: content.length, read }, type)).toBe(expected)
})

/** Its first box names the forms that the file has. */
function asPicture(film: Uint8Array): Uint8Array {
  film.set(new TextEncoder().encode('avif'), 16)
  return film
}
