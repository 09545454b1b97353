/** `undecided`: the browser will ask the user. */
export type MicrophonePermission = 'granted' | 'denied' | 'undecided'

/** Something that is being recorded. One of its two operations ends it and lets go of the microphone. */
export interface VoiceRecording {
  /** Resolves when nothing more is recorded: somebody ended it, or the microphone was taken away. */
  readonly ended: Promise<void>
  /** The AAC file, the same each time: there is no other copy. Null when nothing was recorded. */
  finish(): Promise<Uint8Array | null>
  cancel(): Promise<void>
}

export abstract class VoiceRecorder {
  /** Loads what recordings need: a voice is only safe once that is there, and the first one can be short. */
  abstract prepare(): Promise<void>
  abstract permission(): Promise<MicrophonePermission>
  /** Has the browser ask the user. The microphone is closed again, whatever the answer is. */
  abstract requestPermission(): Promise<MicrophonePermission>
  /**
   * Resolves once it records. Null while another recording is wanted, also one that is only just about to begin: each
   * would have the words that are meant for the other. `onEncoded` gets the file piece by piece while it is recorded; it
   * can be played wherever it ends.
   */
  abstract start(
    isWanted: () => boolean,
    onEncoded?: (bytes: Uint8Array) => void,
  ): Promise<VoiceRecording | null>
}
