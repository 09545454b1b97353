/** In Hz. The header of each frame contains an index into this list. */
const sampleRates = [
  96_000, 88_200, 64_000, 48_000, 44_100, 32_000, 24_000, 22_050, 16_000, 12_000, 11_025, 8_000, 7_350,
]

/** Returns seconds. An AAC file is a sequence of frames with 1024 samples each; the last one can be cut off. */
export function lengthOfVoice(file: Uint8Array): number {
  let seconds = 0
  for (let start = 0; start + 6 <= file.length; ) {
    const header = new DataView(file.buffer, file.byteOffset + start, 6)
    const sampleRate = sampleRates[(header.getUint8(2) >> 2) & 15]
    const length = (header.getUint32(2) >> 5) & 0x1fff
    const isFrame = header.getUint16(0) >> 4 === 0xfff && sampleRate && length > 6
    if (!isFrame || start + length > file.length) break
    seconds += 1024 / sampleRate
    start += length
  }
  return seconds
}
