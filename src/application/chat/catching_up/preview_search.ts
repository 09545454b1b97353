import { FormatException } from '@/core/exceptions/format_exception'
import { type JsonReader, mapOf, object, text } from '@/core/json/json_reader'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import type { InboxPreviews } from './inbox_answers'
import type { SyncConversationHydrate } from './models/sync_conversation'

/** Where the service goes on looking for the last message of a conversation. */
interface SearchPlace {
  readonly cursor: string | null
  readonly snapshot: string | null
}

export type SearchPlaces = Readonly<Record<string, SearchPlace>>

export const readSearchPlaces: JsonReader<SearchPlaces> = mapOf(
  object((field) => ({ cursor: field('cursor', text, null), snapshot: field('snapshot', text, null) })),
)

const mostQuestions = 20

/**
 * Completes previews for which the service has to search far back for the last message: asks it to continue, up to
 * a limit. The next search continues from the same place.
 */
export class PreviewSearch {
  private questionsLeft = mostQuestions
  private readonly found: Map<string, SearchPlace>

  constructor(
    places: SearchPlaces,
    private readonly ask: (peerId: string, cursor: string, snapshot: string) => Promise<InboxPreviews>,
  ) {
    this.found = new Map(Object.entries(places))
  }

  /** Where to continue the unfinished searches, by the peer's id. */
  get places(): SearchPlaces {
    return Object.fromEntries(this.found)
  }

  async complete(conversation: SyncConversationHydrate): Promise<SyncConversationHydrate> {
    const { withId: peerId } = conversation
    const known = this.found.get(peerId)
    const isSame = known !== undefined && known.snapshot === conversation.previewSnapshot
    let cursor = (isSame ? known.cursor : null) ?? conversation.previewCursor
    let latest = conversation
    while (latest.previewIncomplete && this.questionsLeft > 0) {
      const { previewSnapshot: snapshot } = latest
      if (cursor === null || snapshot === null) break
      this.questionsLeft--
      const next = await this.askOn(peerId, cursor, snapshot)
      if (!next) break
      const isInCircles =
        next.previewIncomplete && next.previewCursor === cursor && next.previewSnapshot === snapshot
      latest = next
      // Continuing from the same cursor would loop for ever, so the next search starts from the beginning.
      cursor = isInCircles ? null : next.previewCursor
    }
    if (latest.previewIncomplete) this.found.set(peerId, { cursor, snapshot: latest.previewSnapshot })
    else this.found.delete(peerId)
    return latest
  }

  /** Returns null if the service gives no usable answer. */
  private async askOn(
    peerId: string,
    cursor: string,
    snapshot: string,
  ): Promise<SyncConversationHydrate | null> {
    try {
      const { conversations } = await this.ask(peerId, cursor, snapshot)
      return conversations[0] ?? null
    } catch (error) {
      if (error instanceof ObsoleteWorkException) throw error
      // Without an answer, questions about other peers would fail, too. An invalid answer concerns only this peer.
      if (!(error instanceof FormatException)) this.questionsLeft = 0
      return null
    }
  }
}
