import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { RevokeDeviceSessionUseCase } from '@/application/account/revoke_device_session_use_case'
import type { TextKey } from '@/core/texts/text_table'
import type { DeviceSession } from '@/domain/account/device_session'
import type { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import { Cubit } from '@/platform/state_holders/cubit'

export interface DeviceSessionsState {
  sessions: readonly DeviceSession[]
  /** Where the next page begins; null if there is none, or if none has loaded yet. */
  nextCursor: string | null
  isLoading: boolean
  /** The session that is being signed out. */
  revokingId: string | null
  errorKey: TextKey | null
  /** The service will finish the last sign-out later. */
  revocationPending: boolean
  /** The account for which the page was opened has left the screen. */
  accountChanged: boolean
}

const initial: DeviceSessionsState = {
  sessions: [],
  nextCursor: null,
  isLoading: false,
  revokingId: null,
  errorKey: null,
  revocationPending: false,
  accountChanged: false,
}

export class DeviceSessionsCubit extends Cubit<DeviceSessionsState> {
  constructor(
    private readonly accountId: string,
    accounts: Pick<AuthStateManager, 'currentUserStream'>,
    /** Sends its requests on behalf of `accountId`. */
    private readonly deviceSessions: Pick<DeviceSessionRepository, 'list'>,
    private readonly revokeSession: Pick<RevokeDeviceSessionUseCase, 'call'>,
  ) {
    super(initial)
    this.own(
      accounts.currentUserStream.subscribe((user) => {
        if (user?.userId !== accountId) this.emit({ ...initial, accountChanged: true })
      }),
    )
  }

  readonly load = async ({ more = false } = {}): Promise<void> => {
    const { sessions, nextCursor } = this.state
    if (this.isBusy || (more && nextCursor === null)) return
    const wanted = this.begin('request', () => !this.state.accountChanged)
    this.emit({ ...initial, sessions, nextCursor, isLoading: true })
    const page = await this.deviceSessions.list(more ? nextCursor : null)
    if (!wanted()) return
    this.emit(
      page.ok
        ? {
            ...initial,
            sessions: more ? [...sessions, ...page.value.items] : page.value.items,
            nextCursor: page.value.nextCursor,
          }
        : { ...initial, sessions, nextCursor, errorKey: page.failure.messageKey },
    )
  }

  readonly revoke = async (session: DeviceSession): Promise<void> => {
    const { sessions, nextCursor } = this.state
    if (this.isBusy) return
    const wanted = this.begin('request', () => !this.state.accountChanged)
    this.emit({ ...initial, sessions, nextCursor, revokingId: session.id })
    const finished = await this.revokeSession.call(this.accountId, session)
    if (!wanted()) return
    this.emit(
      finished.ok
        ? {
            ...initial,
            sessions: sessions.filter(({ id }) => id !== session.id),
            nextCursor,
            revocationPending: !finished.value,
          }
        : { ...initial, sessions, nextCursor, errorKey: finished.failure.messageKey },
    )
  }

  private get isBusy(): boolean {
    return this.state.isLoading || this.state.revokingId !== null || this.state.accountChanged
  }
}
