import { AdtsOutputFormat, AudioSample, AudioSampleSource, BufferTarget, Output, Quality } from 'mediabunny'
import { ensureAacEncoder } from './ensure_aac_encoder'

const quality = new Quality({ bitrate: 128_000 })

export const ensureVoiceEncoder = (): Promise<void> => ensureAacEncoder(quality)

/** Encodes the sound until the stream ends, and returns the file; null if there was no sound. */
export async function encodeAac(
  pieces: ReadableStream<AudioData>,
  onEncoded: (bytes: Uint8Array) => void,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const format = new AdtsOutputFormat({ onFrame: (bytes) => onEncoded(bytes) })
  const output = new Output({ format, target: new BufferTarget() })
  const encoder = new AudioSampleSource({ codec: 'aac', quality })
  await ensureVoiceEncoder()
  output.addAudioTrack(encoder)
  await output.start()
  let seconds = 0
  // Not `for await`: Chrome supports it for streams since version 124, but phones with Android 7 stay at 119.
  const reader = pieces.getReader()
  for (let next = await reader.read(); !next.done; next = await reader.read()) {
    const sample = new AudioSample(next.value)
    // Replaces the microphone's timestamps, because they may jump, and the voice must not.
    sample.setTimestamp(seconds)
    seconds += sample.duration
    await encoder.add(sample)
    sample.close()
  }
  if (seconds === 0) {
    await output.cancel()
    return null
  }
  await output.finalize()
  const { buffer } = output.target
  return buffer && new Uint8Array(buffer)
}
