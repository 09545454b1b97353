import type { Guard } from '@/core/errors/guard'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageRow } from '@/infrastructure/database/tables/private_messages'
import { toPrivateMessage } from './private_message_mapper'

/** Converts rows to messages. A damaged row is reported only once, however often it is read. */
export class PrivateMessageReader {
  private readonly reported = new Set<number>()

  constructor(private readonly guard: Guard) {}

  read(row: PrivateMessageRow): PrivateMessage {
    return toPrivateMessage(row, (reason) => {
      if (this.reported.has(row.id)) return
      this.reported.add(row.id)
      this.guard.capture(reason, 'PrivateMessageReader', { localId: row.id })
    })
  }

  readOrNull(row: PrivateMessageRow | null): PrivateMessage | null {
    return row && this.read(row)
  }
}
