/*
 * Runs picture processing in a real browser, with generated files that are large, turned, damaged
 * or untruthful about their size. Picture jobs go to a real worker, while encryption runs inline
 * on files in memory, so that both services see the same store. The tests share that store and the
 * path `a`, so each has to write its file before it reads one. Several helpers build or patch
 * files byte by byte, because a small header can then claim 400 million pixels that nobody has to
 * draw.
 */
import { isBlurhashValid } from 'blurhash'
import { expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { success } from '@/core/errors/result'
import { FileUrls } from '@/platform/files/file_urls'
import { MemoryPrivateFiles } from '@/platform/files/memory_private_files'
import { MediaServer } from '@/platform/served_media/media_server'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { JobWorker } from '@/platform/workers/job_worker'
import { ImageProcessingServiceImpl } from './image_processing_service_impl'
import { MediaEncryptionServiceImpl } from './media_encryption_service_impl'
import { MediaFileOpener } from './media_file_opener'
import { mediaJobs } from './media_jobs'

const files = new MemoryPrivateFiles()
/**
 * The jobs get the same store as the services, so that a file which a job encrypts is there for
 * the next read in the page.
 */
const jobs = mediaJobs(files)
const encryption = new MediaEncryptionServiceImpl(
  new JobWorker(() => inlineWorker(Object.values(jobs))),
  jobs,
  files,
)
/**
 * The server says that it cannot be reached, so a held file is decrypted into memory instead of
 * being served in pieces. `capture` does nothing, because several tests cause failures on purpose.
 */
const images = new ImageProcessingServiceImpl(
  new JobWorker(() => new Worker(new URL('./picture_worker.ts', import.meta.url), { type: 'module' })),
  files,
  encryption,
  new FileUrls(new MediaFileOpener(files, encryption, new MediaServer(async () => false))),
  new DefaultGuard({ capture: () => {} }),
)

async function picture(width: number, height: number, type: string): Promise<Uint8Array<ArrayBuffer>> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  context?.fillRect(0, 0, width / 2, height)
  const blob = await canvas.convertToBlob({ type })
  return new Uint8Array(await blob.arrayBuffer())
}

/** Returns a JPEG whose metadata says that the camera was held on its side. */
async function turned(width: number, height: number): Promise<Uint8Array<ArrayBuffer>> {
  const jpeg = await picture(width, height, 'image/jpeg')
  const orientation = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0]
  const exif = [
    0x45,
    0x78,
    0x69,
    0x66,
    0,
    0,
    0x4d,
    0x4d,
    0,
    0x2a,
    0,
    0,
    0,
    8,
    0,
    1,
    ...orientation,
    0,
    0,
    0,
    0,
  ]
  // The metadata has to follow the first two bytes of the JPEG, which are written anew here and
  // therefore skipped in the copy. The length of the segment counts its own two bytes: 32 of
  // metadata give 34, which fits into the lower of the two length bytes.
  return new Uint8Array([0xff, 0xd8, 0xff, 0xe1, 0, exif.length + 2, ...exif, ...jpeg.subarray(2)])
}

// The longer side is limited to 1024: 3000 x 2000 becomes 1024 x 683, since 2000 * 1024 / 3000 is
// 682.67. A turned photo of 2000 x 1000 counts as 1000 x 2000 and becomes 512 x 1024. The small
// turned photo needs no scaling, but is still written anew, because its metadata must go.
it.each<[what: string, file: () => Promise<Uint8Array>, size: [number, number], isKept: boolean]>([
  ['large picture', () => picture(3000, 2000, 'image/jpeg'), [1024, 683], false],
  ['small picture', () => picture(800, 600, 'image/png'), [800, 600], true],
  ['photo taken on its side', () => turned(2000, 1000), [512, 1024], false],
  ['small photo of a camera, which may tell the place,', () => turned(800, 600), [600, 800], false],
])('processes a %s so that every browser can show it', async (_, file, [width, height], isKept) => {
  const original = await file()
  await files.write('a', original)
  const processed = await images.processImage('a')
  if (!processed.ok) throw new Error(processed.failure.messageKey)
  // `size` takes whatever else the result holds, so the comparison below also fails if another
  // defined field appears.
  const { bytes, blurHash, ...size } = processed.value
  expect(size).toEqual({ width, height })
  // Equal lengths stand for an unchanged file here. A picture that was encoded again would hardly
  // have the same number of bytes.
  expect(bytes.length === original.length).toBe(isKept)
  // This decoder turns each byte into one character, so the search covers binary data without
  // decoding errors.
  expect(new TextDecoder('latin1').decode(bytes)).not.toContain('Exif')
  expect(isBlurhashValid(blurHash)).toEqual({ result: true })
  // The stored file is still the original, so hashing it directly has to agree with the hash of
  // the processed picture.
  expect(await images.encodeBlurHash(await files.readBlob('a'))).toBe(blurHash)
  const shown = await createImageBitmap(new Blob([bytes.slice()]))
  expect([shown.width, shown.height]).toEqual([width, height])
  const measured = await images.readImageFrameSize('a')
  // Compares the shape and not the size, because the measured file was not scaled down. If the
  // rotation were ignored, the turned photo would give 2 instead of 0.5. A missing measurement
  // gives 0, which fits none of the cases.
  expect((measured?.width ?? 0) / (measured?.height ?? 1)).toBeCloseTo(width / height, 1)
})

/** Changes the size in the header of a PNG. */
const withSides = (side: number) => (png: Uint8Array<ArrayBuffer>) => {
  // In a PNG, the width begins at byte 16 and the height at byte 20, both with the high byte
  // first, which is the default of `DataView`.
  new DataView(png.buffer).setUint32(16, side)
  new DataView(png.buffer).setUint32(20, side)
  return png
}

// The file cut at 40 bytes still has its whole size field, so a readable size alone must not be
// enough. With sides of 20,000, the header claims 400 million pixels for a picture of 64 x 64.
it.each<[what: string, change: (png: Uint8Array<ArrayBuffer>) => Uint8Array]>([
  ['is no picture', () => new TextEncoder().encode('<svg/>')],
  ['ends early', (png) => png.slice(0, 40)],
  ['would take too much room', withSides(20_000)],
])('refuses a file that %s', async (_, change) => {
  await files.write('a', change(await picture(64, 64, 'image/png')))
  expect(await images.processImage('a')).toMatchObject({
    failure: { messageKey: 'errors.gallery_invalid_image' },
  })
  expect(await images.readImageFrameSize('a')).toBeNull()
})

it('converts pictures that browsers cannot show, or only slowly, before they are shown', async () => {
  const photo = await (await fetch(new URL('./test/half_blue_half_red.heic', import.meta.url))).blob()
  const shown = await images.makeShowable(photo)
  // A failed conversion leaves an empty blob, which cannot be decoded, so the test ends here
  // instead of comparing nothing.
  const converted = await createImageBitmap(shown.ok ? shown.value : new Blob())
  expect([converted.width, converted.height]).toEqual([96, 64])
  const context = new OffscreenCanvas(96, 64).getContext('2d')
  context?.drawImage(converted, 0, 0)
  // Takes one pixel from the left part and skips green. The comparison leaves room for the colour
  // changes of lossy formats, but fails if the halves are mirrored or the channels exchanged.
  const [red = 0, , blue = 0] = context?.getImageData(10, 30, 1, 1).data ?? []
  expect(blue).toBeGreaterThan(2 * red)

  await files.write('a', photo)
  expect(await images.processImage('a')).toMatchObject({ value: { width: 96, height: 64 } })
  const png = new Blob([await picture(64, 64, 'image/png')])
  expect(await images.makeShowable(png)).toEqual(success(png))
  // `boxed` is declared further down. It can be used here because test bodies run after the whole
  // module was evaluated.
  for (const refused of ['<svg/>', boxed]) {
    expect(await images.makeShowable(new Blob([refused]))).toMatchObject({ ok: false })
  }
  // The longer side is halved from 8192 to 4096, and the other one with it from 100 to 50.
  const large = await images.makeShowable(new Blob([await picture(100, 8192, 'image/jpeg')]))
  const { width, height } = await createImageBitmap(large.ok ? large.value : new Blob())
  expect([width, height]).toEqual([50, 4096])
})

/** An AVIF. Browsers take its size from the header, although the picture in it can be larger. */
const boxed = Uint8Array.from(
  atob(
    'AAAAIGZ0eXBhdmlmAAAAAGF2aWZtaWYxbWlhZk1BMUIAAADybWV0YQAAAAAAAAAoaGRscgAAAAAAAAAAcGljdAAAAAAAAAAAAAAAAGxpYmF2aWYAAAAA' +
      'DnBpdG0AAAAAAAEAAAAeaWxvYwAAAABEAAABAAEAAAABAAABGgAAAB0AAAAoaWluZgAAAAAAAQAAABppbmZlAgAAAAABAABhdjAxQ29sb3IAAAAAamlw' +
      'cnAAAABLaXBjbwAAABRpc3BlAAAAAAAAAAIAAAACAAAAEHBpeGkAAAAAAwgICAAAAAxhdjFDgQ0MAAAAABNjb2xybmNseAACAAIAAYAAAAAXaXBtYQAA' +
      'AAAAAAABAAEEAQKDBAAAACVtZGF0EgAKCBgANogQEAwgMg8f8D///8WfhwB8+ErK42A=',
  ),
  (letter) => letter.charCodeAt(0),
)

/** A bitmap of a single colour, whose file is small whatever its size is. */
function bitmap(side: number): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(64)
  const view = new DataView(bytes.buffer)
  // Both tables map a position in the file to the number that is written there, in two or in four
  // bytes. The side appears twice, for width and height, and nothing else depends on it. A side of
  // 12,000 means 144 million pixels, or 576 MB at four bytes each.
  const [twoBytes, fourBytes] = [
    { 0: 0x4d42, 26: 1, 28: 8 },
    { 2: 64, 10: 62, 14: 40, 18: side, 22: side, 30: 1, 46: 2 },
  ]
  // Object keys are strings, so the position is converted back. `true` writes the low byte first,
  // as bitmaps require.
  for (const [at, value] of Object.entries(twoBytes)) view.setUint16(Number(at), value, true)
  for (const [at, value] of Object.entries(fourBytes)) view.setUint32(Number(at), value, true)
  bytes[63] = 1
  return bytes
}

/** An animation of the given size, whose first frame can be larger. */
function animation(side: number, first: number): Uint8Array<ArrayBuffer> {
  const start = [
    0x47,
    0x49,
    0x46,
    0x38,
    0x39,
    0x61,
    ...pair(side),
    ...pair(side),
    0x80,
    0,
    0,
    0,
    0,
    0,
    255,
    255,
    255,
  ]
  // The frame states its own size, apart from the one in `start`. That is how the two can
  // contradict each other.
  return new Uint8Array([
    ...start,
    0x2c,
    0,
    0,
    0,
    0,
    ...pair(first),
    ...pair(first),
    0,
    2,
    2,
    0x44,
    1,
    0,
    0x3b,
  ])
}
/**
 * Splits a number below 65,536 into two bytes, the low one first: 20,000 becomes 32 and 78. As a
 * constant, it has to stand above the table of the last test, which calls `animation` while the
 * module loads.
 */
const pair = (value: number) => [value & 255, value >> 8]

/** A JPEG with more than 2 MB of comments before its size. */
async function talkative(side: number): Promise<Uint8Array<ArrayBuffer>> {
  const jpeg = await picture(64, 64, 'image/jpeg')
  // Finds the segment that holds the size. Its marker, its length and one more byte take five
  // bytes, then height and width follow. They are stored with the high byte first, unlike in
  // `pair`.
  const size = jpeg.findIndex((byte, at) => byte === 0xff && jpeg[at + 1] === 0xc0) + 5
  jpeg.set([side >> 8, side & 255, side >> 8, side & 255], size)
  // One comment segment of the greatest length: two bytes of marker, and 65,535 that the length
  // field can count, including itself. Forty of them make 2,621,480 bytes.
  const words = new Uint8Array(65_537)
  words.set([0xff, 0xee, 0xff, 0xff])
  return new Uint8Array(
    await new Blob([jpeg.slice(0, 2), ...Array(40).fill(words), jpeg.slice(2)]).arrayBuffer(),
  )
}

/**
 * A JPEG whose metadata claims a higher resolution and a hundredth of its real width and height, which browsers
 * believe.
 */
async function fine(side: number): Promise<Uint8Array<ArrayBuffer>> {
  const jpeg = await talkative(side)
  // Makes one entry of six 16-bit words: the tag, the type, a count of 1 in two words, and the
  // value in two words, the high one first.
  const tell = (tag: number, type: number, value: number) => [tag, type, 0, 1, value >> 16, value & 65_535]
  const [number, short, ratio] = [4, 3, 5]
  // The values 62 and 70 are byte offsets from the first of these words, so adding or removing a
  // word before their targets means changing them. 31 words precede the ratio of 7200 to 1, which
  // both resolutions share, and 35 precede the second list. A short value sits in the first half
  // of its field, hence the shift by 16.
  const facts = [
    [0x4d4d, 42, 0, 8, 4],
    [...tell(0x011a, ratio, 62), ...tell(0x011b, ratio, 62), ...tell(0x0128, short, 2 << 16)],
    [...tell(0x8769, number, 70), 0, 0, 0, 7200, 0, 1, 2],
    [...tell(0xa002, number, side / 100), ...tell(0xa003, number, side / 100), 0, 0],
  ]
  // The length 108 counts itself (2 bytes), the three words of the identifier (6) and the 50 words
  // of facts (100).
  const exif = [0xffe1, 108, 0x4578, 0x6966, 0, ...facts.flat()].flatMap((word) => [word >> 8, word & 255])
  return new Uint8Array([...jpeg.subarray(0, 2), ...exif, ...jpeg.subarray(2)])
}

// The table is evaluated while the module loads, so some entries are promises that the test
// awaits. With a side of 20,000, `fine` claims 200 x 200, which looks harmless until the real size
// is found.
it.each<
  [what: string, file: Uint8Array<ArrayBuffer> | Promise<Uint8Array<ArrayBuffer>>, isShowable: boolean]
>([
  ['bitmap', bitmap(100), true],
  ['bitmap that would take 576 MB', bitmap(12_000), false],
  ['animation', animation(20, 20), true],
  ['animation that begins larger than it says', animation(20, 20_000), false],
  ['photo with 2 MB of remarks', talkative(64), true],
  ['photo with 2 MB of remarks, and 400 million pixels', talkative(20_000), false],
  ['photo that claims a high resolution', fine(6400), true],
  ['picture whose size cannot be trusted', boxed, false],
  ['photo of 400 million pixels that claims fewer', fine(20_000), false],
  [
    'drawing that could be a page',
    new TextEncoder().encode('<svg xmlns="http://www.w3.org/2000/svg"/>'),
    false,
  ],
])('checks a received file before it is shown: %s', async (_, file, isShowable) => {
  await files.write('a', await file)
  expect(await images.isShowable('a', null)).toBe(isShowable)
  // The same file has to get the same answer once it is encrypted, when its content comes from
  // decryption in pieces. `replace` puts the encrypted copy at the path that was just checked.
  const key = encryption.generateFileKey()
  await encryption.encrypt('a', key)
  await encryption.replace('a')
  expect(await images.isShowable('a', key)).toBe(isShowable)
})
