import type { VoiceRecorder, VoiceRecording } from '@/application/media/voice_recorder'
import { lengthOfVoice } from '@/domain/media/voice_length'
import type { RecordingFailure } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { MediaSending, RecordedFile } from './media_sending'
import type { OngoingActions } from './ongoing_actions'

/** One recording, from the touch of the microphone until it is sent or cancelled. */
interface Attempt {
  readonly file: RecordedFile
  recording: VoiceRecording | null
  /** Ends the action that the peer is told: see `OngoingActions`. */
  end: () => void
}

/** What the user is told after answering the browser's question. */
const reasonAfter = { granted: 'justAllowed', denied: 'deniedForGood', undecided: 'denied' } as const

/** Records and sends voice messages. `send` and `cancel` end a recording at once, even if it is only just starting. */
export class VoiceMessages {
  private attempt: Attempt | null = null
  private isAsking = false

  constructor(
    private readonly chat: ChatContext,
    private readonly actions: Pick<OngoingActions, 'begin'>,
    private readonly sending: Pick<
      MediaSending,
      'newRecording' | 'tap' | 'noteRecorded' | 'sendRecorded' | 'discardRecorded' | 'giveUp'
    >,
    private readonly services: Pick<ChatServices, 'recorder' | 'guard'>,
  ) {
    chat.own(() => this.cancel())
  }

  readonly start = async (): Promise<void> => {
    if (this.attempt) return
    const attempt: Attempt = { file: this.sending.newRecording(), recording: null, end: () => {} }
    this.attempt = attempt
    const failure = await this.services.guard.runAsync(() => this.begin(attempt), {
      context: 'VoiceMessages.start',
    })
    if (this.attempt !== attempt || attempt.recording) return
    this.letGo()
    const reason = failure.ok ? failure.value : null
    this.chat.announce({ name: 'recordingFailed', reason: reason ?? 'failed' })
  }

  readonly cancel = async (): Promise<void> => {
    const attempt = this.letGo()
    attempt?.end()
    if (!attempt?.recording) return
    await this.services.guard.runBoundary(async () => attempt.recording?.cancel(), 'VoiceMessages.cancel')
    await this.sending.discardRecorded(attempt.file)
  }

  readonly send = async (): Promise<void> => {
    const attempt = this.letGo()
    if (!attempt?.recording) return
    const { file, recording, end } = attempt
    const tap = this.sending.tap()
    void this.sending.noteRecorded(file, tap)
    const finished = await this.services.guard.runAsync(() => recording.finish(), {
      context: 'VoiceMessages.send',
    })
    if (finished.ok && finished.value) await this.sending.sendRecorded(file, finished.value, tap)
    else {
      void this.sending.discardRecorded(file)
      this.sending.giveUp(tap)
      if (finished.ok) this.chat.announce({ name: 'recordingFailed', reason: 'failed' })
      else this.chat.tell(finished.failure)
    }
    end()
  }

  /** Starts the recording. Returns why it could not be started, or null if there is nothing to tell the user. */
  private async begin(attempt: Attempt): Promise<RecordingFailure | null> {
    const recorder = this.services.recorder()
    const permission = await recorder.permission()
    if (permission === 'denied') return 'deniedForGood'
    if (permission === 'undecided') {
      await this.ask(recorder)
      return null
    }
    const isWanted = () => this.attempt === attempt
    const recording = await recorder.start(isWanted, attempt.file.copy.add)
    if (!recording) return 'recordingElsewhere'
    if (!isWanted()) {
      await recording.cancel()
      await this.sending.discardRecorded(attempt.file)
      return null
    }
    attempt.recording = recording
    attempt.end = this.actions.begin('audio')
    this.chat.patch({ isRecording: true })
    this.chat.announce({ name: 'recordingStarted' })
    void recording.ended.then(() => this.interrupt(attempt, recording))
    return null
  }

  /** Asks for permission. The attempt ends first, because the user must lift the finger to answer the browser. */
  private async ask(recorder: VoiceRecorder): Promise<void> {
    this.letGo()
    this.chat.announce({ name: 'recordingFailed', reason: 'asked' })
    if (this.isAsking) return
    this.isAsking = true
    const answer = await this.services.guard.runAsync(() => recorder.requestPermission(), {
      context: 'VoiceMessages.ask',
    })
    this.isAsking = false
    const reason = answer.ok ? reasonAfter[answer.value] : 'failed'
    this.chat.announce({ name: 'recordingFailed', reason })
  }

  /**
   * Called at the end of each recording, but only continues if the recording was interrupted, for example because the
   * microphone was lost. Then the user decides whether to send what there is.
   */
  private async interrupt(attempt: Attempt, recording: VoiceRecording): Promise<void> {
    if (this.attempt !== attempt) return
    attempt.end()
    const finished = await this.services.guard.runAsync(() => recording.finish(), {
      context: 'VoiceMessages.interrupt',
    })
    if (this.attempt !== attempt) return
    if (finished.ok && finished.value) {
      const seconds = lengthOfVoice(finished.value)
      return this.chat.announce({ name: 'recordingInterrupted', seconds })
    }
    this.letGo()
    this.chat.announce({ name: 'recordingFailed', reason: 'failed' })
    await this.sending.discardRecorded(attempt.file)
  }

  private letGo(): Attempt | null {
    const { attempt } = this
    this.attempt = null
    this.chat.patch({ isRecording: false })
    return attempt
  }
}
