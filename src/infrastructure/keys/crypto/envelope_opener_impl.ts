import { DegradedOperationError } from '@/core/errors/degraded_operation_error'
import type { Guard } from '@/core/errors/guard'
import type { PayloadMessage } from '@/domain/chat/messages/payload_message'
import { EnvelopeOpener, type OpenedEnvelope } from '@/domain/keys/envelope_opener'
import { JobWorker } from '@/platform/workers/job_worker'
import { openEnvelopes, openEnvelopesJob } from './open_envelopes_job'

/** The most messages that are decrypted on the page. For so few, sending them to the worker would take longer. */
const mostOnPage = 64

export class EnvelopeOpenerImpl extends EnvelopeOpener {
  constructor(
    private readonly guard: Guard,
    private readonly worker = new JobWorker(startWorker),
  ) {
    super()
  }

  async open(sealed: readonly PayloadMessage[], sharedSecret: string): Promise<OpenedEnvelope[]> {
    const envelopes = sealed.map(({ content, encryptedMessageKey }) => ({ content, encryptedMessageKey }))
    const work = { envelopes, sharedSecret }
    const { opened, errors } =
      envelopes.length > mostOnPage
        ? await this.worker.run(openEnvelopesJob, work)
        : await openEnvelopes(work)
    for (const [detail, count] of errors) {
      const error = new DegradedOperationError('EnvelopeOpener.open', detail, count)
      this.guard.capture(error, 'EnvelopeOpener.open', { batchSize: envelopes.length })
    }
    return opened
  }
}

function startWorker(): Worker {
  return new Worker(new URL('./message_worker.ts', import.meta.url), { type: 'module', name: 'messages' })
}
