import {
  type MicrophonePermission,
  VoiceRecorder,
  type VoiceRecording,
} from '@/application/media/voice_recorder'
import { wait } from '@/platform/promises/wait'

/** Unfiltered sound: the filters that make a voice clearer in a call make it worse in a recording. */
const sound: MediaTrackConstraints = {
  sampleRate: 44_100,
  channelCount: 2,
  autoGainControl: false,
  echoCancellation: false,
  noiseSuppression: false,
}

/** How many pieces of 10 ms are buffered while the page is busy. The default is so low that words would be missing. */
const maxBufferSize = 3000

export class MicrophoneRecorder extends VoiceRecorder {
  private isTaken = () => false

  /** `silence` stops everything that plays, because it would be recorded, too. */
  constructor(private readonly silence: () => void) {
    super()
  }

  async prepare(): Promise<void> {
    const { ensureVoiceEncoder } = await import('./encode_aac')
    await ensureVoiceEncoder()
  }

  async permission(): Promise<MicrophonePermission> {
    const { state } = await navigator.permissions.query({ name: 'microphone' })
    return state === 'prompt' ? 'undecided' : state
  }

  async requestPermission(): Promise<MicrophonePermission> {
    try {
      close(await navigator.mediaDevices.getUserMedia({ audio: true }))
      return 'granted'
    } catch (error) {
      if (error instanceof DOMException && error.name === 'NotAllowedError') return this.permission()
      throw error
    }
  }

  async start(
    isWanted: () => boolean,
    onEncoded: (bytes: Uint8Array) => void = () => {},
  ): Promise<VoiceRecording | null> {
    if (this.isTaken()) return null
    // Set before the microphone opens, which can take more than a second.
    this.isTaken = isWanted
    this.silence()
    const microphone = await navigator.mediaDevices.getUserMedia({ audio: sound })
    try {
      const [track] = microphone.getAudioTracks()
      if (!track) throw new Error('The microphone has no sound.')
      // Buffers the sound while the encoder is still loading: `MediaStreamTrackProcessor` drops all unread data when
      // the track ends.
      const waiting = new TransformStream<AudioData, AudioData>(
        {},
        {},
        { highWaterMark: Number.POSITIVE_INFINITY },
      )
      const heard = new MediaStreamTrackProcessor({ track, maxBufferSize }).readable.pipeThrough(waiting)
      const encoded = import('./encode_aac').then(({ encodeAac }) => encodeAac(heard, onEncoded))
      const unplugged = new Promise((resolve) => track.addEventListener('ended', resolve))
      return {
        ended: Promise.race([encoded, unplugged]).then(
          () => {},
          () => {},
        ),
        finish: async () => {
          // The last words may be delayed if the page was busy.
          await wait(50)
          close(microphone)
          return encoded
        },
        cancel: async () => {
          close(microphone)
          await encoded.catch(() => {})
        },
      }
    } catch (error) {
      close(microphone)
      throw error
    }
  }
}

function close(microphone: MediaStream): void {
  for (const track of microphone.getTracks()) track.stop()
}
