import { firstValueFrom } from 'rxjs'
import type {
  InboxEntry,
  InboxKind,
  InboxPlace,
  NotificationInbox,
} from '@/domain/notifications/notification_inbox'
import { Cubit } from '@/platform/state_holders/cubit'
import type { PagedState } from '@/presentation/shared/lists/paged_cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

/**
 * What stands in the inbox. The list follows the database; requests only fill that. Once the service has answered, it
 * ends where the service's pages have come to: what is stored further down may have gaps.
 */
export class NotificationInboxCubit extends Cubit<PagedState<InboxEntry>, Notice> {
  private stored: readonly InboxEntry[] = []
  private next: InboxPlace | null = null
  private failed: InboxPlace | null = null
  /** When the newest entry was sent that the list had at its last reading; everything shown below it is without a gap. */
  private listedSince: string | null = null
  private readonly reading = new Set<string>()

  constructor(
    private readonly inbox: Pick<NotificationInbox, 'watch' | 'fetch' | 'markRead'>,
    private readonly kind: InboxKind,
  ) {
    super({ query: null, items: [], loading: 'first', failure: null, hasMore: false })
    this.own(
      inbox.watch(kind).subscribe((stored) => {
        this.stored = stored
        this.patch({ items: this.shown() })
      }),
    )
  }

  readonly load = (): Promise<void> => this.fetch(null)

  readonly loadMore = async (): Promise<void> => {
    if (this.next && this.state.loading === null) await this.fetch(this.next)
  }

  readonly retry = (): Promise<void> => this.fetch(this.failed)

  /** Tells the service, once, that the entry is being read. */
  readonly read = async ({ id, isRead }: InboxEntry): Promise<void> => {
    if (isRead || this.reading.has(id)) return
    this.reading.add(id)
    const marked = await this.inbox.markRead(id)
    this.reading.delete(id)
    if (!marked.ok) this.announce(errorNotice(marked.failure))
  }

  private async fetch(after: InboxPlace | null): Promise<void> {
    const wanted = this.begin('page')
    const isFirst = this.state.items.length === 0
    this.patch({ loading: after ? 'more' : isFirst ? 'first' : 'refresh', failure: null })
    const page = await this.inbox.fetch(this.kind, after)
    if (!wanted()) return
    if (!page.ok) {
      this.failed = after
      this.patch({ loading: null, failure: page.failure })
      return
    }
    const stored = await firstValueFrom(this.inbox.watch(this.kind))
    if (!wanted()) return
    this.stored = stored
    const { next } = page.value
    // Who comes back to the list finds the place that they had reached, unless more is new than one page holds.
    const isKnownBelow = next !== null && this.listedSince !== null && next.sentAt <= this.listedSince
    if (after || !isKnownBelow) this.next = next
    if (!after) this.listedSince = stored[0]?.sentAt ?? null
    this.patch({ items: this.shown(), loading: null, hasMore: this.next !== null })
  }

  private shown(): readonly InboxEntry[] {
    const { next } = this
    return next ? this.stored.filter(({ sentAt }) => sentAt >= next.sentAt) : this.stored
  }
}
