/** `undecided`: the browser will ask the user. */
export type MicrophonePermission = 'granted' | 'denied' | 'undecided'

/** A running recording. Both `finish` and `cancel` end it and release the microphone. */
export interface VoiceRecording {
  /** Resolves when the recording has ended: by a call, or for example because the microphone was disconnected. */
  readonly ended: Promise<void>
  /** Returns the AAC file; null if nothing was recorded. Further calls return the same file. */
  finish(): Promise<Uint8Array | null>
  cancel(): Promise<void>
}

export abstract class VoiceRecorder {
  /** Loads the encoder in advance. Until it has loaded, a recording is only in memory, and a crash would lose it. */
  abstract prepare(): Promise<void>
  abstract permission(): Promise<MicrophonePermission>
  /** Makes the browser ask the user. The microphone is released again, whatever the answer is. */
  abstract requestPermission(): Promise<MicrophonePermission>
  /**
   * Resolves when the recording has begun. Resolves with null as long as the `isWanted` of another recording is true,
   * even if that one has not begun yet: each would contain words that are meant for the other. `onEncoded` gets the
   * file piece by piece during the recording; it can be played even if it breaks off.
   */
  abstract start(
    isWanted: () => boolean,
    onEncoded?: (bytes: Uint8Array) => void,
  ): Promise<VoiceRecording | null>
}
