import { readFile } from 'node:fs/promises'
import { BufferTarget, EncodedPacket, EncodedVideoPacketSource, Mp4OutputFormat, Output } from 'mediabunny'
import { expect, it } from 'vitest'
import { isPlayable, probeVideo } from './video_file'

async function film(side: number): Promise<Uint8Array> {
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const source = new EncodedVideoPacketSource('avc')
  output.addVideoTrack(source)
  await output.start()
  const description = new Uint8Array([1, 66, 0xc0, 0x3e, 0xff, 0xe0, 0])
  const decoderConfig = { codec: 'avc1.42c03e', codedWidth: side, codedHeight: side, description }
  const picture = new Uint8Array([0, 0, 0, 2, 0x65, 0x88])
  await source.add(new EncodedPacket(picture, 'key', 0, 1), { decoderConfig })
  await output.finalize()
  return new Uint8Array(output.target.buffer ?? [])
}

/** An MP4 that claims to be an AVIF picture, too: the first box of a file lists its formats. */
async function filmAndPicture(): Promise<Uint8Array> {
  const both = await film(64)
  both.set(new TextEncoder().encode('avif'), 16)
  return both
}

const seen = () => readFile(new URL('../../../local_services/people/videos/curl.mp4', import.meta.url))
const voice = async () => new Uint8Array([0xff, 0xf1, 0x50, 0x80, 2, 0x1f, 0xfc, 0])

it.each<[what: string, file: () => Promise<Uint8Array>, type: 'video' | 'voice', isPlayable: boolean]>([
  ['film of a camera', seen, 'video', true],
  ['film that would take a gigabyte', () => film(8192), 'video', false],
  ['film that is a picture as well', filmAndPicture, 'video', false],
  ['voice', voice, 'voice', true],
  ['voice', voice, 'video', false],
  ['film', () => film(64), 'voice', false],
])('checks a received file before it is played: a %s', async (_, file, type, expected) => {
  const content = await file()
  const read = async (start: number, end: number) => content.slice(start, end)
  expect(await isPlayable({ size: content.length, read }, type)).toBe(expected)
})

it('throws if a file cannot be read, instead of treating it as damaged', async () => {
  const read = () => Promise.reject(new DOMException('', 'NotReadableError'))
  await expect(isPlayable({ size: 100, read }, 'video')).rejects.toThrow(DOMException)
})

it('a film is not sent as it is when its receiver would refuse it', async () => {
  const canStay = async (side: number) =>
    (await probeVideo(new Blob([Buffer.from(await film(side))]))).isPlayable
  expect([await canStay(64), await canStay(8192)]).toEqual([true, false])
})
