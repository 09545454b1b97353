import { largestUpload } from './file_limits'

/** The properties of a video, as read from its file. */
export interface VideoMetadata {
  /** Width and height as the video is shown, however the camera was held. */
  readonly width: number
  readonly height: number
  readonly seconds: number
  readonly frameRate: number
  /** In bytes. */
  readonly size: number
  /** Whether every device can play the file as it is. */
  readonly isPlayable: boolean
  /** Whether the sound gets lost, because this browser can neither copy nor convert it. */
  readonly losesSound: boolean
  /** The highest bitrate to expect of the sound that will be sent, in bits per second. */
  readonly soundBitrate: number
}

/** How a part of a video is prepared for sending. */
export type VideoPlan =
  /** Pictures and sound stay as they are. */
  | { readonly kind: 'copy' }
  | {
      readonly kind: 'encode'
      readonly width: number
      readonly height: number
      /** Null if the frame rate stays as it is. */
      readonly frameRate: number | null
      /** The bitrate without the sound, in bits per second. */
      readonly bitrate: number
    }

/**
 * In seconds. Encoding takes long on a phone, so a part of at least this length is copied if every device can play it
 * and it is small enough to be sent.
 */
const longSeconds = 180
const longestSide = 1280
const highestFrameRate = 30
/** For each pixel of each frame. */
const bitsPerPixel = 0.11
/** The share of `largestUpload` that pictures and sound may take up. The rest is for other data in the file. */
const usableShare = 0.94
export const convertedSoundBitrate = 128_000
/**
 * In bits per second. With less, the picture would be unrecognisable, so a part that would need less is too long to be
 * encoded.
 */
const lowestBitrate = 300_000
const shortestSeconds = 3

/** Rounds the seconds as they are shown to the user. */
export function isLongEnough(seconds: number): boolean {
  return Math.round(seconds) >= shortestSeconds
}

export function planVideo(video: VideoMetadata, seconds: number): VideoPlan {
  const isCopied = video.isPlayable && seconds >= longSeconds && copiedSize(video, seconds) <= largestUpload
  return isCopied ? { kind: 'copy' } : planEncoding(video, seconds)
}

export function planEncoding(video: VideoMetadata, seconds: number): VideoPlan & { kind: 'encode' } {
  const scale = Math.min(1, longestSide / Math.max(video.width, video.height))
  const [width, height] = [even(video.width * scale), even(video.height * scale)]
  // Cameras do not keep their frame rate exactly.
  const frameRate = video.frameRate > highestFrameRate + 0.5 ? highestFrameRate : null
  const bitrate = Math.floor(
    Math.min(
      width * height * bitsPerPixel * (frameRate ?? (video.frameRate || highestFrameRate)),
      (video.size * 8) / video.seconds,
      Math.max(lowestBitrate, (usableShare * largestUpload * 8) / seconds - video.soundBitrate),
    ),
  )
  return { kind: 'encode', width, height, frameRate, bitrate }
}

/**
 * Returns the size of the prepared part in bytes. This is an estimate, unless the whole video is copied. If it is
 * larger than `largestUpload`, the part is too long to be sent.
 */
export function estimateSize(
  video: VideoMetadata,
  seconds: number,
  plan: VideoPlan = planVideo(video, seconds),
): number {
  if (plan.kind === 'copy') return copiedSize(video, seconds)
  return Math.round(((plan.bitrate + video.soundBitrate) * seconds) / 8)
}

const copiedSize = (video: VideoMetadata, seconds: number) =>
  Math.round(video.size * Math.min(1, seconds / video.seconds))

/** Encoders accept only even sides. */
export function even(side: number): number {
  return Math.max(2, 2 * Math.round(side / 2))
}
