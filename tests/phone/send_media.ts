import type { Phone } from './phone'

interface Person {
  id: string
}

const blurHash = 'LKO2?U%2Tw=w]~RBVZRi};RPxuwH'

/** The friend sends a picture of the phone's screen, so large as it is. */
export async function sendPicture(
  { page, services }: Phone,
  to: Person,
  manner: { ttlSeconds?: number } = {},
) {
  const content = await page.screenshot({ type: 'jpeg' })
  const about = { ...(page.viewportSize() ?? {}), blurHash }
  const picture = { type: 'image', content, fileName: 'a.jpg', mimeType: 'image/jpeg', about } as const
  return services.residents.send(to.id, picture, manner)
}

/** The friend says "a" for three seconds. */
export function sendVoice({ services }: Phone, to: Person) {
  const about = { duration: 3 }
  const voice = { type: 'voice', content: hum(3), fileName: 'a.wav', mimeType: 'audio/wav', about } as const
  return services.residents.send(to.id, voice)
}

/** A tone as a WAV file: one channel, 8000 times a second, a byte each. */
function hum(seconds: number): Uint8Array {
  const rate = 8000
  const file = Buffer.alloc(44 + seconds * rate)
  file.write('RIFF')
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate, 28)
  file.writeUInt16LE(1, 32)
  file.writeUInt16LE(8, 34)
  file.write('data', 36)
  file.writeUInt32LE(seconds * rate, 40)
  for (let at = 44; at < file.length; at++) file[at] = 128 + 90 * Math.sin((at / rate) * 220 * 2 * Math.PI)
  return file
}
