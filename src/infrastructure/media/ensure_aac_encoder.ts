import { canEncodeAudio, type Quality } from 'mediabunny'

/** Many browsers can do it by themselves; the others get an encoder, which is large. */
export async function ensureAacEncoder(quality: Quality): Promise<void> {
  if (await canEncodeAudio('aac', { quality })) return
  const { registerAacEncoder } = await import('@mediabunny/aac-encoder')
  registerAacEncoder()
}
