/**
 * The baseline of the benchmark: encrypts and decrypts the same amount of data in memory, with nothing but the
 * browser's cipher.
 */
import { frame, frames } from './file_size'

const key = crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])

/** Answers how many milliseconds encrypting and decrypting have taken. */
addEventListener('message', async () => {
  const cipherKey = await key
  const plaintext = new Uint8Array(frame)
  const parameters = () => ({ name: 'AES-GCM', iv: crypto.getRandomValues(new Uint8Array(12)) })
  const start = performance.now()
  for (let n = 0; n < frames; n++) await crypto.subtle.encrypt(parameters(), cipherKey, plaintext)
  const sealed = performance.now()
  const last = parameters()
  const box = await crypto.subtle.encrypt(last, cipherKey, plaintext)
  const opening = performance.now()
  for (let n = 0; n < frames; n++) await crypto.subtle.decrypt(last, cipherKey, box)
  postMessage({ sealing: sealed - start, opening: performance.now() - opening })
})
