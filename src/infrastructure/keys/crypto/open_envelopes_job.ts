import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import { CryptoCorruptedException, CryptoKeyMismatchException } from '@/domain/keys/crypto_exception'
import type { OpenedEnvelope } from '@/domain/keys/envelope_opener'
import { defineJob } from '@/platform/workers/job'
import { readKey } from './key_bytes'
import { openText, readSealedText } from './sealed_text'

interface Envelopes {
  readonly envelopes: readonly Pick<PayloadMessage, 'content' | 'encryptedMessageKey'>[]
  readonly sharedSecret: string
}

export interface OpenedEnvelopes {
  readonly opened: OpenedEnvelope[]
  /** Unexpected errors, with the number of times that each has occurred. */
  readonly errors: ReadonlyMap<string, number>
}

export async function openEnvelopes({ envelopes, sharedSecret }: Envelopes): Promise<OpenedEnvelopes> {
  const errors = new Map<string, number>()
  const opened = await Promise.all(
    envelopes.map(async ({ content, encryptedMessageKey }): Promise<OpenedEnvelope> => {
      try {
        const key = await openText(readSealedText(encryptedMessageKey ?? ''), readKey(sharedSecret))
        return { status: 'success', content: await openContent(content, key) }
      } catch (error) {
        if (error instanceof CryptoKeyMismatchException) return { status: 'keyMismatch' }
        if (error instanceof CryptoCorruptedException) return { status: 'corrupted' }
        errors.set(String(error), (errors.get(String(error)) ?? 0) + 1)
        return { status: 'failed' }
      }
    }),
  )
  return { opened, errors }
}

export const openEnvelopesJob = defineJob('openEnvelopes', openEnvelopes)

/** The key comes from the same envelope. So if it does not fit, the content was altered. */
async function openContent(content: string, key: string): Promise<string> {
  try {
    return await openText(readSealedText(content), readKey(key))
  } catch (error) {
    throw error instanceof CryptoKeyMismatchException ? new CryptoCorruptedException() : error
  }
}
