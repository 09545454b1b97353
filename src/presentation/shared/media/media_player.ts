import type { FilePath } from '@/domain/media/file_path'
import type { FileUrls } from '@/platform/files/file_urls'
import { Cubit } from '@/platform/state_holders/cubit'

/** A voice or a video on this device. */
export interface PlayableFile {
  readonly path: FilePath
  /** The key of an encrypted file; null if the file is not encrypted. */
  readonly fileKey: string | null
  /**
   * The length of a voice, as its message says. The files of voices do not contain it, and players only guess.
   * Undefined for a video.
   */
  readonly seconds?: number
}

export interface Playback {
  /** The loaded file; null when there is none. */
  readonly path: FilePath | null
  /** True also while the player waits for more of the file. */
  readonly isPlaying: boolean
  /** The player has to wait for more of the file before it can play on. */
  readonly isWaiting: boolean
  /** In seconds. */
  readonly position: number
  /** In seconds; 0 until it is known. */
  readonly duration: number
}

/** In milliseconds. A file that has not opened by then counts as unplayable. */
const patience = 20_000

const silence: Playback = { path: null, isPlaying: false, isWaiting: false, position: 0, duration: 0 }

const changes = [
  'loadedmetadata',
  'durationchange',
  'timeupdate',
  'play',
  'playing',
  'pause',
  'waiting',
].concat('canplay', 'seeking', 'seeked', 'ended')

/**
 * Plays voices and videos, one at a time: starting one stops the one before. Its effects are the paths of files that
 * cannot be played.
 */
export class MediaPlayer extends Cubit<Playback, FilePath> {
  /** The element that plays the loaded file. */
  private element: HTMLVideoElement | null = null
  /** Voices have an element of their own, because the browser pauses the videos' element when that leaves the page. */
  private readonly elements: { voice?: HTMLVideoElement; video?: HTMLVideoElement } = {}
  private file: PlayableFile | null = null
  private opening: ReturnType<typeof setTimeout> | undefined
  private owner: object | null = null
  /** The elements that can show the picture of a video. The last one does. */
  private readonly places: HTMLElement[] = []

  constructor(private readonly urls: Pick<FileUrls, 'hold' | 'release'>) {
    super(silence)
  }

  /**
   * Plays a file from its beginning, or continues it if it is already loaded. A page that passes an owner can stop or
   * pause the file later, without stopping what somebody else has started meanwhile.
   */
  readonly play = async (file: PlayableFile, owner: object | null = null): Promise<void> => {
    this.owner = owner
    if (this.state.path === file.path) {
      // A file that is still being opened will play by itself.
      if (this.element?.src) this.start(this.element)
      return
    }
    this.unload()
    this.file = file
    this.emit({ ...silence, path: file.path, isPlaying: true, isWaiting: true })
    try {
      const url = await this.urls.hold(file.path, file.fileKey)
      if (this.file !== file) return
      const element = this.ensureElement(file.seconds === undefined ? 'video' : 'voice')
      this.element = element
      element.src = url
      this.start(element)
      this.opening = setTimeout(() => {
        if (!element.paused && element.readyState < element.HAVE_METADATA) this.fail()
      }, patience)
    } catch {
      if (this.file === file) this.fail()
    }
  }

  readonly toggle = (file: PlayableFile, owner: object | null = null): Promise<void> | void => {
    if (this.state.path !== file.path || !this.state.isPlaying) return this.play(file, owner)
    this.owner = owner
    this.pause()
  }

  readonly pause = (): void => {
    if (this.element?.src) this.element.pause()
    else this.stop()
  }

  /** Does nothing unless this file is loaded. */
  readonly seek = (path: FilePath, seconds: number): void => {
    if (this.state.path !== path || !this.element?.src) return
    const position = Math.min(Math.max(0, seconds), this.state.duration)
    this.element.currentTime = position
    this.patch({ position })
  }

  readonly stop = (): void => {
    this.owner = null
    this.unload()
    this.emit(silence)
  }

  /** Stops a video. A voice goes on, because users need not look at the page to listen. */
  readonly stopVideo = (): void => {
    if (this.file?.seconds === undefined) this.stop()
  }

  readonly stopOwned = (owner: object): void => {
    if (this.owner === owner) this.stop()
  }

  readonly pauseOwned = (owner: object): void => {
    if (this.owner === owner) this.pause()
  }

  readonly discard = (path: FilePath): void => {
    if (this.state.path === path) this.stop()
  }

  /**
   * Shows the picture of the video in an element. Returns a function that moves it back to the previous one, if any.
   */
  readonly showIn = (place: HTMLElement): (() => void) => {
    this.places.push(place)
    this.settle()
    return () => {
      this.places.splice(this.places.lastIndexOf(place), 1)
      this.settle()
    }
  }

  private settle(): void {
    const place = this.places.at(-1)
    const element = this.ensureElement('video')
    if (element.parentElement === (place ?? null)) return
    if (!place) {
      element.remove()
      return
    }
    // `append` makes the browser pause the video, `moveBefore` does not.
    if ('moveBefore' in place && element.isConnected) place.moveBefore(element, null)
    else place.append(element)
    if (this.state.isPlaying && element.src) this.start(element)
  }

  private ensureElement(kind: 'voice' | 'video'): HTMLVideoElement {
    const known = this.elements[kind]
    if (known) return known
    const element = document.createElement('video')
    element.playsInline = true
    element.disablePictureInPicture = true
    for (const change of changes) element.addEventListener(change, () => this.follow(element))
    const fail = () => this.file && element.src && this.fail()
    element.addEventListener('error', fail)
    // If the browser does not support the codec of the pictures, it plays only the sound. That counts as a failure.
    if (kind === 'video') element.addEventListener('loadedmetadata', () => element.videoWidth === 0 && fail())
    this.elements[kind] = element
    return element
  }

  private start(element: HTMLVideoElement): void {
    // `play` rejects, for example, if another file is played meanwhile. A broken file is handled by the "error" event.
    element.play().catch(() => this.follow(element))
  }

  private follow(element: HTMLVideoElement): void {
    if (!this.file || !element.src) return
    const isPlaying = !element.paused && !element.ended
    const duration = lengthOf(element, this.file)
    this.emit({
      path: this.file.path,
      isPlaying,
      isWaiting: isPlaying && element.readyState < element.HAVE_FUTURE_DATA,
      position: element.ended ? duration : Math.min(element.currentTime, duration),
      duration,
    })
  }

  private fail(): void {
    const path = this.file?.path
    this.stop()
    if (path !== undefined) this.announce(path)
  }

  private unload(): void {
    const { element, file } = this
    this.file = null
    this.element = null
    clearTimeout(this.opening)
    if (element?.src) {
      element.removeAttribute('src')
      // Makes the element release the file.
      element.load()
    }
    if (file) this.urls.release(file.path, file.fileKey)
  }
}

function lengthOf({ duration }: HTMLVideoElement, { seconds }: PlayableFile): number {
  if (!Number.isFinite(duration)) return seconds ?? 0
  // The message says whole seconds, without the fraction. So the voice can be up to a second longer.
  return seconds ? Math.min(Math.max(duration, seconds), seconds + 1) : duration
}
