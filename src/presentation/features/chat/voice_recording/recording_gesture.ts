import { BehaviorSubject } from 'rxjs'
import type { TextKey } from '@/core/texts/text_table'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { type Offset, outcomeOfRelease } from './release'

/** In milliseconds. A shorter touch does not start a recording. */
const holdTime = 200
/** In milliseconds. A shorter recording is probably a mistake and is not sent, except after the microphone was lost. */
const shortestVoice = 1000
const farthestSlide = 160
const middle: Offset = { x: 0, y: 0 }

export interface RecordingState {
  /** `held`: records until the finger is lifted. `locked`: goes on without the finger. */
  readonly stage: 'idle' | 'held' | 'locked'
  /** When the microphone began to record, by `performance.now()`; null until then. A slow phone takes a moment. */
  readonly startedAt: number | null
  /** The length of what was recorded before the microphone was lost, in milliseconds. Null if it was not lost. */
  readonly heardTime: number | null
}

/** In milliseconds. */
export const recordedTime = ({ startedAt, heardTime }: RecordingState): number =>
  heardTime ?? (startedAt === null ? 0 : performance.now() - startedAt)

/** Why nothing is sent. */
type Refusal = Extract<TextKey, 'chat.hold_to_record' | 'chat.recording_too_short'>

/** Hold the microphone to record; then let go to send, or slide away to cancel, or up to go on without the finger. */
export class RecordingGesture extends Cubit<RecordingState, Refusal> {
  /** Where the finger is. Not part of the state, because it changes more often than views should render. */
  readonly offset = new BehaviorSubject(middle)
  private touch: ReturnType<typeof setTimeout> | undefined
  /** The `pointerId` of the finger that records. Other fingers on the microphone are ignored. */
  private finger: number | null = null

  constructor(
    private readonly chat: Pick<
      PrivateMessageCubit,
      'effects' | 'startRecording' | 'sendRecording' | 'cancelRecording'
    >,
  ) {
    super({ stage: 'idle', startedAt: null, heardTime: null })
    this.own(() => clearTimeout(this.touch))
    this.own(
      chat.effects.subscribe((effect) => {
        const isOver = effect.name === 'recordingFailed' && effect.reason !== 'justAllowed'
        if (isOver) this.patch({ stage: 'idle' })
        if (effect.name === 'recordingStarted') this.patch({ startedAt: performance.now() })
        if (effect.name !== 'recordingInterrupted') return
        this.patch({ heardTime: effect.seconds * 1000 })
        this.interrupt()
      }),
    )
  }

  override close(): void {
    this.stop()
    super.close()
  }

  readonly press = (finger: number): void => {
    if (this.touch !== undefined || this.state.stage !== 'idle') return
    this.finger = finger
    this.touch = setTimeout(() => {
      this.touch = undefined
      this.start('held')
    }, holdTime)
  }

  readonly start = (stage: 'held' | 'locked'): void => {
    if (this.state.stage !== 'idle') return
    this.offset.next(middle)
    this.emit({ stage, startedAt: null, heardTime: null })
    this.chat.startRecording()
  }

  readonly move = (finger: number, offset: Offset): void => {
    if (finger === this.finger && this.state.stage === 'held') this.offset.next(offset)
  }

  readonly release = (finger: number): void => {
    if (finger !== this.finger) return
    clearTimeout(this.touch)
    // Only a short touch gets this hint, not a finger that is lifted after the recording has failed.
    if (this.touch !== undefined) this.announce('chat.hold_to_record')
    this.touch = undefined
    if (this.state.stage === 'held') this[outcomeOfRelease(this.offset.value)]()
  }

  /** Locks the recording when the touch is interrupted, or the microphone is lost, so that nothing said is lost. */
  readonly interrupt = (): void => {
    clearTimeout(this.touch)
    this.touch = undefined
    if (this.state.stage === 'held') this.lock()
  }

  /** Moves a locked recording along with the finger. Sliding it far enough to the left cancels it. */
  readonly slide = (distance: number): void =>
    this.offset.next({ x: Math.max(-farthestSlide, Math.min(0, distance)), y: 0 })

  readonly endSlide = (): void => {
    if (outcomeOfRelease(this.offset.value) === 'cancel') this.cancel()
    else this.offset.next(middle)
  }

  readonly send = (): void => {
    if (this.state.heardTime === null && recordedTime(this.state) < shortestVoice) {
      this.cancel()
      this.announce('chat.recording_too_short')
      return
    }
    this.patch({ stage: 'idle' })
    this.chat.sendRecording()
  }

  readonly cancel = (): void => {
    this.patch({ stage: 'idle' })
    this.chat.cancelRecording()
  }

  /** Cancels what is being recorded, if anything is. */
  readonly stop = (): void => {
    if (this.state.stage !== 'idle') this.cancel()
  }

  private lock(): void {
    this.offset.next(middle)
    this.patch({ stage: 'locked' })
  }
}
