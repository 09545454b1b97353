import { largestUpload } from './file_limits'

/** What a file tells about the video in it. */
export interface VideoMetadata {
  /** As it is shown, whichever way the camera was held. */
  readonly width: number
  readonly height: number
  readonly seconds: number
  readonly frameRate: number
  /** In bytes. */
  readonly size: number
  /** Every device can play it as it is. */
  readonly isPlayable: boolean
  /** It has sound, and this browser can neither copy nor convert it. */
  readonly losesSound: boolean
  /** Of its sound when it is sent, in bits per second. */
  readonly soundBitrate: number
}

/** How a part of a video is brought into the form in which it is sent. */
export type VideoPlan =
  /** Pictures and sound stay as they are. */
  | { readonly kind: 'copy' }
  | {
      readonly kind: 'encode'
      readonly width: number
      readonly height: number
      /** Null when it stays as it is. */
      readonly frameRate: number | null
      /** Of the pictures alone, in bits per second. */
      readonly bitrate: number
    }

/** From here on, encoding takes long on a phone: what has room as it is stays so. */
const longSeconds = 180
const longestSide = 1280
const highestFrameRate = 30
/** For each pixel of each picture. */
const bitsPerPixel = 0.11
/** What the file holds besides pictures and sound needs room too. */
const usableShare = 0.94
export const convertedSoundBitrate = 128_000
/** Below it nobody would recognise anything: such a part is too long to be sent. */
const lowestBitrate = 300_000
const shortestSeconds = 3

/** Seconds count as they are shown. */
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
  // Cameras are never exact.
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
 * How large a part of the video will be, in bytes; more or less, unless it is copied as a whole. One that is larger than
 * what can be sent is too long.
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

/** Encoders take nothing else. */
export function even(side: number): number {
  return Math.max(2, 2 * Math.round(side / 2))
}
