import { BehaviorSubject } from 'rxjs'
import type { TextKey } from '@/core/texts/text_table'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { type Offset, outcomeOf } from './release'

/** A touch that is shorter was not meant to record. */
const holdTime = 200
/** What is shorter was let go of by mistake. */
const shortestVoice = 1000
const farthestSlide = 160
const middle: Offset = { x: 0, y: 0 }

export interface RecordingState {
  /** `held`: as long as the finger stays on the microphone. `locked`: without it. */
  readonly stage: 'idle' | 'held' | 'locked'
  /** Since when the microphone hears what is said. On a slow phone that takes a moment. */
  readonly startedAt: number | null
  /** In milliseconds: what was heard before the microphone was taken away. */
  readonly heardTime: number | null
}

/** In milliseconds. */
export const recordedTime = ({ startedAt, heardTime }: RecordingState): number =>
  heardTime ?? (startedAt === null ? 0 : performance.now() - startedAt)

/** Why nothing is sent. */
type Refusal = Extract<TextKey, 'chat.hold_to_record' | 'chat.recording_too_short'>

/** Hold the microphone to record; then let go to send, or slide away to cancel, or up to go on without the finger. */
export class RecordingGesture extends Cubit<RecordingState, Refusal> {
  /** Apart from the state, because it changes more often than views should render. */
  readonly offset = new BehaviorSubject(middle)
  private touch: ReturnType<typeof setTimeout> | undefined
  /** The `pointerId` of the one that records. Another one on the microphone changes nothing. */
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
    // Where the microphone was refused, the finger is lifted from a recording that there is no more.
    if (this.touch !== undefined) this.announce('chat.hold_to_record')
    this.touch = undefined
    if (this.state.stage === 'held') this[outcomeOf(this.offset.value)]()
  }

  /** The finger, or the microphone under it, was taken away; what was said is not lost for that. */
  readonly interrupt = (): void => {
    clearTimeout(this.touch)
    this.touch = undefined
    if (this.state.stage === 'held') this.lock()
  }

  /** A locked recording is cancelled by sliding it away. */
  readonly slide = (distance: number): void =>
    this.offset.next({ x: Math.max(-farthestSlide, Math.min(0, distance)), y: 0 })

  readonly endSlide = (): void => {
    if (outcomeOf(this.offset.value) === 'cancel') this.cancel()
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
