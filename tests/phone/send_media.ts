import { soundFileHeader } from '@/platform/media/test/sound_file_header'
import type { Phone } from './phone'

interface Person {
  id: string
}

const blurHash = 'LKO2?U%2Tw=w]~RBVZRi};RPxuwH'

/** Lets the friend send a picture of the phone's screen, in its full size. */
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

/** Lets the friend send a voice message that hums for three seconds. */
export function sendVoice({ services }: Phone, to: Person) {
  const about = { duration: 3 }
  const voice = { type: 'voice', content: hum(3), fileName: 'a.wav', mimeType: 'audio/wav', about } as const
  return services.residents.send(to.id, voice)
}

function hum(seconds: number): Uint8Array {
  const rate = 8000
  const tone = new Uint8Array(seconds * rate).map(
    (_, at) => 128 + 90 * Math.sin((at / rate) * 220 * 2 * Math.PI),
  )
  return Buffer.concat([soundFileHeader(tone.length, rate), tone])
}
