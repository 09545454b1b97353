import { canEncodeAudio, type Quality } from 'mediabunny'

/** Loads an AAC encoder, which is large, if the browser does not have one. */
export async function ensureAacEncoder(quality: Quality): Promise<void> {
  if (await canEncodeAudio('aac', { quality })) return
  const { registerAacEncoder } = await import('@mediabunny/aac-encoder')
  registerAacEncoder()
}
