import type { FilePath } from '@/domain/media/file_path'

/** `undecided`: the browser will ask the user. */
export type MicrophonePermission = 'granted' | 'denied' | 'undecided'

/** Something that is being recorded. One of its two operations ends it and lets go of the microphone. */
export interface VoiceRecording {
  /** Resolves when nothing more is recorded: somebody ended it, or the microphone was taken away. */
  readonly ended: Promise<void>
  /** Resolves when the file is whole: false when nothing was recorded, and there is no file. */
  finish(): Promise<boolean>
  /** Leaves no file. */
  cancel(): Promise<void>
}

export abstract class VoiceRecorder {
  abstract permission(): Promise<MicrophonePermission>
  /** Has the browser ask the user. The microphone is closed again, whatever the answer is. */
  abstract requestPermission(): Promise<MicrophonePermission>
  /**
   * Records AAC into the file; resolves once it does. Null while another recording goes on: each would have the words that
   * are meant for the other.
   */
  abstract start(path: FilePath): Promise<VoiceRecording | null>
}
