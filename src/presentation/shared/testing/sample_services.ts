import { NEVER } from 'rxjs'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import {
  UnsupportedVideoFormatException,
  VideoProcessingService,
} from '@/application/media/video_processing_service'
import { VoiceRecorder } from '@/application/media/voice_recorder'
import { UnknownFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { Connectivity } from '@/platform/connectivity/connectivity'
import { ManualConnectivity } from '@/platform/connectivity/manual_connectivity'
import { FileUrls } from '@/platform/files/file_urls'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { ManualLifecycle } from '@/platform/lifecycle/manual_lifecycle'
import { soundFileHeader } from '@/platform/media/test/sound_file_header'
import { ServiceLocator } from '@/platform/service_locator/service_locator'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { MediaPlayer } from '@/presentation/shared/media/media_player'
import { ObservedProfiles } from '@/presentation/shared/profile/observation/observed_profiles'

/**
 * Create the sample files when they are first shown. The first word of a path chooses the file; other paths have none.
 */
const makers: Readonly<Record<string, () => Promise<Blob>>> = {
  voice: async () => drawSound(8),
  video: async () => (await import('@/platform/media/test/draw_video')).drawVideo(6, { sounds: 1 }),
  tall: async () =>
    (await import('@/platform/media/test/draw_video')).drawVideo(4, { width: 360, height: 640 }),
  foreign: async () => (await import('@/platform/media/test/draw_video')).drawForeignVideo(4),
  picture: () => drawPicture(1024, 768),
  long: () => drawPicture(400, 1400),
  wide: () => drawPicture(1400, 350),
  damaged: async () => new Blob(['This is nothing to look at or to listen to.']),
}

/** Services for shared views, with sample files in place of private ones. */
export const sampleServices = new ServiceLocator()
sampleServices.set(AppLifecycle, new ManualLifecycle())
sampleServices.set(Connectivity, new ManualConnectivity())
sampleServices.set(HelpRouteBuilder, { buildHelp: () => null, openReport: () => {} })
sampleServices.set(TrainingRouteBuilder, {
  buildHome: () => null,
  buildDailySessions: () => null,
  buildActivity: () => null,
  buildAssignments: () => null,
  buildAssignment: () => null,
  buildAssignedSessions: () => null,
  buildRun: () => null,
  buildDemo: () => null,
  buildStrength: () => null,
  buildMeasurements: () => null,
  buildOrders: () => null,
  buildOrdersTab: () => null,
})
sampleServices.set(SecureTimeService, { now: () => Date.now() })
sampleServices.set(
  ObservedProfiles,
  new ObservedProfiles({ getLocal: async () => success(null), watchProfile: () => NEVER }),
)
sampleServices.set(ImageProcessingService, {
  makeShowable: async (picture) => success(picture),
  processImage: async () => failed(new UnknownFailure()),
  isShowable: async () => true,
  readImageFrameSize: async () => null,
  encodeBlurHash: async () => sampleBlurHash,
})
sampleServices.set(VoiceRecorder, {
  prepare: async () => {},
  permission: async () => 'denied',
  requestPermission: async () => 'denied',
  start: async () => null,
})
sampleServices.set(VideoProcessingService, {
  isPlayable: async () => true,
  async probe(video) {
    if (!video.type.startsWith('video/')) throw new UnsupportedVideoFormatException()
    return {
      width: 640,
      height: 360,
      seconds: 6,
      frameRate: 30,
      size: video.size,
      isPlayable: true,
      losesSound: false,
      soundBitrate: 128_000,
    }
  },
  async *drawFrames(_, seconds) {
    for (const _second of seconds) yield drawPicture(120, 90)
  },
  normalizeToMp4: () => Promise.reject(new UnsupportedVideoFormatException()),
})
sampleServices.add(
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
sampleServices.addClass(MediaPlayer, FileUrls)

/** The blurred preview of all sample pictures. */
export const sampleBlurHash = 'U7FgqeQ:H[_L^nofkCae01yB%y8|%gV[V[tQ'

/** Hills at sunset. */
async function drawPicture(width: number, height: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('There is nothing to draw on.')
  const sky = context.createLinearGradient(0, 0, 0, height)
  for (const [index, colour] of ['#27476e', '#c95d63', '#f2a65a'].entries())
    sky.addColorStop(index / 2, colour)
  context.fillStyle = sky
  context.fillRect(0, 0, width, height)
  context.fillStyle = '#ffe9b8'
  context.beginPath()
  context.arc(width * 0.65, height * 0.55, Math.min(width, height) / 9, 0, 7)
  context.fill()
  for (const [index, colour] of ['#5b4b6b', '#3b3a52', '#1f2a3a'].entries()) {
    context.fillStyle = colour
    context.beginPath()
    context.moveTo(0, height)
    for (let x = 0; x <= width; x += 8) {
      const hill = Math.sin(x / (70 + 40 * index) + index * 2) + Math.sin(x / 47 + index)
      context.lineTo(x, height * (0.66 + 0.1 * index) + hill * height * 0.03)
    }
    context.lineTo(width, height)
    context.fill()
  }
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 })
}

function drawSound(seconds: number): Blob {
  const rate = 8000
  const melody = new Uint8Array(seconds * rate).map((_, at) => {
    const note = 220 * 2 ** ((Math.floor((at / rate) * 3) % 5) / 5)
    return 128 + 40 * Math.sin((2 * Math.PI * note * at) / rate)
  })
  return new Blob([soundFileHeader(melody.length, rate), melody], { type: 'audio/wav' })
}
