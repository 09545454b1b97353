/** Returns a silent AAC recording, with as many frames as the duration takes. */
export function recordedVoice(seconds: number): Uint8Array<ArrayBuffer> {
  const frame = [0xff, 0xf1, 0x50, 0x80, 0x01, 0x1f, 0xfc, 0]
  const frames = Array.from({ length: Math.ceil((seconds * 44_100) / 1024) }, () => frame)
  return new Uint8Array(frames.flat())
}
