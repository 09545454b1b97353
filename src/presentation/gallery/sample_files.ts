import { FileUrls } from '@/platform/files/file_urls'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { MediaPlayer } from '@/presentation/shared/media/media_player'

/** Made when they are first shown, by the beginning of their names. Any other file is missing. */
const makers: Readonly<Record<string, () => Promise<Blob>>> = {
  voice: async () => drawSound(8),
  video: async () => (await import('@/platform/media/test/draw_video')).drawVideo(6, { hasSound: true }),
  tall: async () =>
    (await import('@/platform/media/test/draw_video')).drawVideo(4, { width: 360, height: 640 }),
  damaged: async () => new Blob(['This is nothing to look at or to listen to.']),
}

/** What views of pictures, voices and videos need, with samples in place of private files. */
export const sampleFiles = new ServiceLocator()
sampleFiles.set(AppLifecycle, new ManualLifecycle())
sampleFiles.add(
  FileUrls,
  () =>
    new FileUrls({
      async open(path) {
        const maker = makers[path.split(' ')[0] ?? '']
        if (!maker) throw new Error(`There is no sample "${path}".`)
        const url = URL.createObjectURL(await maker())
        return { url, memory: 0, close: () => URL.revokeObjectURL(url) }
      },
    }),
)
sampleFiles.addClass(MediaPlayer, FileUrls)

/** A melody, in a format that needs no encoder. */
function drawSound(seconds: number): Blob {
  const rate = 8000
  const samples = new Uint8Array(seconds * rate).map((_, at) => {
    const note = 220 * 2 ** ((Math.floor((at / rate) * 3) % 5) / 5)
    return 128 + 40 * Math.sin((2 * Math.PI * note * at) / rate)
  })
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, letters: string) => {
    for (const [index, letter] of [...letters].entries()) header.setUint8(at + index, letter.charCodeAt(0))
  }
  text(0, 'RIFF')
  header.setUint32(4, 36 + samples.length, true)
  text(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, rate, true)
  header.setUint32(28, rate, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true)
  text(36, 'data')
  header.setUint32(40, samples.length, true)
  return new Blob([header, samples], { type: 'audio/wav' })
}
