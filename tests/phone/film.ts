import type { Phone } from './phone'

/** Records a video of a few seconds, in a format that the application has to convert before it can be sent. */
export async function film(phone: Phone): Promise<Buffer> {
  const recorded = await phone.page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d')
    const draw = setInterval(() => {
      if (!context) return
      context.fillStyle = `hsl(${performance.now() / 10} 70% 50%)`
      context.fillRect(0, 0, canvas.width, canvas.height)
    }, 40)
    const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: 'video/webm' })
    const pieces: Blob[] = []
    recorder.ondataavailable = ({ data }) => pieces.push(data)
    const ended = new Promise((resolve) => recorder.addEventListener('stop', resolve))
    // On a busy machine, the recording starts late.
    const begun = new Promise((resolve) =>
      recorder.addEventListener('dataavailable', resolve, { once: true }),
    )
    recorder.start(200)
    await begun
    await new Promise((resolve) => setTimeout(resolve, 4500))
    recorder.stop()
    await ended
    clearInterval(draw)
    return [...new Uint8Array(await new Blob(pieces).arrayBuffer())]
  })
  return Buffer.from(recorded)
}
