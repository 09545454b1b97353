import { Subject } from 'rxjs'
import { equalValues } from '@/platform/state_holders/equal_values'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import { findFirstBefore, type TimelineChange, withChanges } from './timeline_order'

export interface ShownChange {
  /** The local ids of changed messages that cannot be shown here: they are gone, or belong to another conversation. */
  readonly gone: ReadonlySet<number>
  /** Whether messages were left out at the oldest end of the list, because of a gap in the history. */
  readonly isCut: boolean
}

/** The result of reading messages from the database. */
export interface Reading {
  /** Later readings have higher numbers. */
  readonly number: number
  readonly found: readonly PrivateMessageViewModel[]
  readonly gone?: ReadonlySet<number>
  /**
   * The id of the message before which others are missing; null if nothing has to be left out, absent if this was not
   * checked.
   */
  readonly gapBefore?: string | null
}

/**
 * The messages in the chat's state. Readings of the database can finish in any order: if two of them contain the same
 * message, the one that started later wins.
 */
export class ShownMessages {
  readonly changes = new Subject<ShownChange>()
  private readonly shown = new Map<number, PrivateMessageViewModel>()
  /** The number of the latest reading of each message, by local id. Deleted messages stay in it. */
  private readonly readAs = new Map<number, number>()
  /** The newest gap. Messages before the one with the id `before` are not shown, because others are missing there. */
  private gap: { readonly reading: number; readonly before: string | null } = { reading: 0, before: null }

  constructor(private readonly chat: ChatContext) {
    chat.own(() => this.changes.complete())
  }

  has(localId: number): boolean {
    return this.shown.has(localId)
  }

  apply({ number, found, gone = new Set(), gapBefore }: Reading): void {
    const { chat, shown } = this
    if (chat.isClosed) return
    const isNews = (localId: number) => (this.readAs.get(localId) ?? 0) < number
    const changes: TimelineChange[] = []
    for (const to of found.filter(({ localId }) => isNews(localId))) {
      const from = shown.get(to.localId)
      this.readAs.set(to.localId, number)
      if (equalValues(from, to)) continue
      changes.push({ from, to })
      shown.set(to.localId, to)
    }
    const left = new Set([...gone].filter(isNews))
    for (const localId of left) {
      const from = shown.get(localId)
      this.readAs.set(localId, number)
      if (from && shown.delete(localId)) changes.push({ from })
    }
    if (gapBefore !== undefined && number > this.gap.reading)
      this.gap = { reading: number, before: gapBefore }
    const isCut = this.show(withChanges(chat.state.messages, changes))
    if (changes.length > 0 || left.size > 0 || isCut) this.changes.next({ gone: left, isCut })
  }

  /** Puts the messages into the state, without those beyond the gap. Returns whether any were left out. */
  private show(messages: readonly PrivateMessageViewModel[]): boolean {
    const { before } = this.gap
    const end = before === null ? messages.length : findFirstBefore(messages, before)
    for (const { localId } of messages.slice(end)) this.shown.delete(localId)
    this.chat.patch({ messages: end < messages.length ? messages.slice(0, end) : messages })
    return end < messages.length
  }
}
