/*
 * Reads and changes what surrounds a sports profile: the user's rating, the privacy settings and
 * the history of relationships. Ratings and privacy belong to the fitness service, while the
 * history comes from the aggregate service in pages linked by a cursor. Each answer that is read
 * has its content under "data", which the readers at the top unwrap before the methods return
 * domain objects.
 */
import {
  enveloped,
  filledText,
  integer,
  isTrue,
  type JsonReader,
  list,
  object,
  text,
} from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import type { AppHttpClient } from '@/core/network/app_http_client'
import {
  type OwnSportsRating,
  type RelationshipHistoryKind,
  type SportsPrivacyItem,
  type SportsProfileKey,
  type SportsRelationship,
  sportsPrivacyItems,
} from '@/domain/sports_profile/sports_profile_actions'
import { fitnessService, sportsAggregateService } from '@/infrastructure/http/service_addresses'

/**
 * The score is null when the answer has none, which is separate from whether the user is eligible
 * to rate.
 */
const readRating: JsonReader<OwnSportsRating> = enveloped(
  object((field) => ({ eligible: field('eligible', isTrue), score: field('score', integer, null) })),
  'data',
)

/**
 * The service sends one field for each item, and the set keeps those that are true. `savePrivacy`
 * does the reverse, so membership in the set means "restricted" in both directions.
 */
const readPrivacy = enveloped(
  object(
    (field): ReadonlySet<SportsPrivacyItem> =>
      new Set(sportsPrivacyItems.filter((item) => field(item, isTrue))),
  ),
  'data',
)

const readHistory = enveloped(
  object<Page<SportsRelationship>>((field) => {
    // Applies to the whole page, so the reader for a single relationship is built inside this
    // function to have access to it.
    const areNamesMissing = field('identitiesUnavailable', isTrue)
    const readRelationship = object<SportsRelationship>((item) => {
      // A missing name counts as unavailable only if the page says that identities are missing.
      // Without that flag, the name is null but `isNameUnavailable` stays false.
      const fullName = item('fullName', filledText, null)
      return {
        userId: item('userId', text),
        categoryId: item('categoryId', text),
        role: item('role', text) === 'mentor' ? 'mentor' : 'member',
        fullName,
        isNameUnavailable: areNamesMissing && fullName === null,
        active: item('active', isTrue),
        durationSeconds: item('durationSeconds', integer),
      }
    })
    // `next` is null on the last page. Otherwise it is the cursor to pass to `getHistory`.
    return { items: field('items', list(readRelationship)), next: field('nextCursor', text, null) }
  }),
  'data',
)

/** Ratings, privacy and the relationships that a sports profile shows. */
export class SportsProfileActionsRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getPrivacy({ categoryId, role }: SportsProfileKey): Promise<ReadonlySet<SportsPrivacyItem>> {
    // The address says "me" and leaves out the key's `userId`, so these are the account's own
    // settings whichever user the key names.
    const response = await this.http.get(fitnessService`sports/profiles/me/${categoryId}/${role}/privacy`)
    return response.read(readPrivacy)
  }

  /** Sends every item, restricted or not, because the service replaces all of them. */
  async savePrivacy(
    { categoryId, role }: SportsProfileKey,
    restricted: ReadonlySet<SportsPrivacyItem>,
  ): Promise<void> {
    // The body describes the complete state, so sending it twice leaves the same result. An empty
    // set sends false for every item and so lifts all restrictions.
    await this.http.put(fitnessService`sports/profiles/me/${categoryId}/${role}/privacy`, {
      ifUnanswered: 'sendAgain',
      body: Object.fromEntries(sportsPrivacyItems.map((item) => [item, restricted.has(item)])),
    })
  }

  async getRating(key: SportsProfileKey): Promise<OwnSportsRating> {
    const response = await this.http.get(addressOfRating(key))
    return response.read(readRating)
  }

  /**
   * Returns the rating from the service's answer, not the score that was passed in. The score's
   * range is not checked here.
   */
  async rate(key: SportsProfileKey, score: number): Promise<OwnSportsRating> {
    const response = await this.http.put(addressOfRating(key), { ifUnanswered: 'sendAgain', body: { score } })
    return response.read(readRating)
  }

  /**
   * Pass null as the cursor for the first page, then the `next` of the page before. Keep the same
   * key and kind, because a cursor continues one particular list.
   */
  async getHistory(
    { userId, categoryId, role }: SportsProfileKey,
    kind: RelationshipHistoryKind,
    cursor: string | null,
  ): Promise<Page<SportsRelationship>> {
    const response = await this.http.get(
      sportsAggregateService`sports-workspaces/${userId}/${categoryId}/${role}/relationships`,
      { query: { kind, pageSize: 20, cursor } },
    )
    return response.read(readHistory)
  }
}

/**
 * Reading and saving a rating share this address, which names the rated user, unlike the one for
 * privacy. As a constant below the class, it can be used only once the module has finished
 * loading, which holds for calls from methods.
 */
const addressOfRating = ({ userId, categoryId, role }: SportsProfileKey): URL =>
  fitnessService`sports/profiles/${userId}/${categoryId}/${role}/my-rating`
