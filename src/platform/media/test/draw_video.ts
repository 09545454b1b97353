import {
  AudioSample,
  AudioSampleSource,
  BufferTarget,
  CanvasSource,
  Mp4OutputFormat,
  Output,
  QUALITY_MEDIUM,
  type VideoCodec,
} from 'mediabunny'

interface VideoOptions {
  width?: number
  height?: number
  frameRate?: number
  rotation?: 0 | 90 | 180 | 270
  codec?: VideoCodec
  /** The number of sound tracks. */
  sounds?: number
  /** In seconds. */
  keyFrameInterval?: number
}

/** Makes a video for tests and the gallery: a ball crosses the picture once, and the time is shown in seconds. */
export async function drawVideo(
  seconds: number,
  {
    width = 640,
    height = 360,
    frameRate = 30,
    rotation = 0,
    codec = 'avc',
    sounds = 0,
    keyFrameInterval = 1,
  }: VideoOptions = {},
): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('There is nothing to draw on.')
  const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
  const picture = new CanvasSource(canvas, { codec, bitrate: QUALITY_MEDIUM, keyFrameInterval })
  output.addVideoTrack(picture, { frameRate, rotation })
  // Opus is the one sound format that every browser can encode and an MP4 can hold.
  const hums = Array.from({ length: sounds }, () => new AudioSampleSource({ codec: 'opus', bitrate: 64_000 }))
  for (const hum of hums) output.addAudioTrack(hum)
  await output.start()
  for (let frame = 0; frame < seconds * frameRate; frame++) {
    const time = frame / frameRate
    const sky = context.createLinearGradient(0, 0, width, height)
    sky.addColorStop(0, `hsl(${(time * 40) % 360} 60% 45%)`)
    sky.addColorStop(1, `hsl(${(time * 40 + 120) % 360} 60% 30%)`)
    context.fillStyle = sky
    context.fillRect(0, 0, width, height)
    context.fillStyle = 'white'
    context.beginPath()
    context.arc((time / seconds) * width, height * 0.7, height / 10, 0, 7)
    context.fill()
    context.direction = 'ltr'
    context.font = `bold ${height / 4}px sans-serif`
    context.fillText(time.toFixed(1), width / 20, height / 3)
    await picture.add(time, 1 / frameRate)
  }
  await Promise.all(hums.map((hum) => addHum(hum, seconds)))
  await output.finalize()
  const { buffer } = output.target
  if (!buffer) throw new Error('There is no video.')
  return new Blob([buffer], { type: 'video/mp4' })
}

/** Makes a video whose pictures no browser can decode, while its sound can be played. */
export async function drawForeignVideo(seconds: number): Promise<Blob> {
  const video = new Uint8Array(await (await drawVideo(seconds, { sounds: 1 })).arrayBuffer())
  const format = new TextDecoder('latin1').decode(video).lastIndexOf('avc1')
  video.set(new TextEncoder().encode('xvc1'), format)
  return new Blob([video], { type: 'video/mp4' })
}

async function addHum(sound: AudioSampleSource, seconds: number): Promise<void> {
  const sampleRate = 48_000
  for (let second = 0; second < seconds; second++) {
    const length = Math.round(Math.min(1, seconds - second) * sampleRate)
    const data = new Float32Array(length).map(
      (_, at) => 0.2 * Math.sin((at / sampleRate) * 2 * Math.PI * 220),
    )
    const sample = new AudioSample({
      data,
      format: 'f32',
      numberOfChannels: 1,
      sampleRate,
      timestamp: second,
    })
    await sound.add(sample)
    sample.close()
  }
}
