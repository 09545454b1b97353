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
 * The notifications of the inbox. The list shows what is stored in the database, and requests only update the database.
 * Once the service has answered, the list ends with the last page that was fetched: older stored entries may have gaps.
 */
export class NotificationInboxCubit extends Cubit<PagedState<InboxEntry>, Notice> {
  private stored: readonly InboxEntry[] = []
  private next: InboxPlace | null = null
  private failed: InboxPlace | null = null
  /**
   * The time of the newest entry at the last refresh. Between that entry and the end of the list, nothing is missing.
   */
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

  /** Marks an entry as read at the service, unless that is done or running. */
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
    // Keeps the further pages that the user has loaded, unless so much is new that there would be a gap before them.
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
