import type { Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { flatResult, type Result, success } from '@/core/errors/result'
import { dateTime, object, orNull, parseJson } from '@/core/json/json_reader'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { whileCurrent } from '@/platform/promises/while_current'
import { readBalance } from './wallet_finance_dto'
import type { WalletFinanceRemoteDataSource } from './wallet_finance_remote_data_source'

interface BalanceSnapshot {
  readonly balance: WalletBalance
  readonly fetchedAt: Date
}

interface BalanceRead {
  readonly request: string
  /** Asks the service even if the stored balance is still fresh. */
  readonly isForced: boolean
  readonly answer: Promise<Result<WalletBalance>>
}

/** In milliseconds. */
const freshTime = 60_000

/**
 * Keys in the account's settings. The value under `turnKey` changes with each stored answer, each forced read and each
 * invalidation. An answer is stored only if this value has not changed since the request. Otherwise the balance may
 * have changed, or a newer answer may be stored already.
 */
const snapshotKey = 'wallet.balance.snapshot.v1'
const turnKey = 'wallet.balance.request.v1'

const readSnapshot = orNull(
  object<BalanceSnapshot>((field) => ({
    balance: field('balance', readBalance),
    fetchedAt: field('fetchedAt', dateTime),
  })),
)

export class WalletBalanceRepositoryImpl extends WalletBalanceRepository {
  /** The running requests, by the account's id. */
  private readonly reads = new Map<string, BalanceRead>()

  constructor(
    private readonly database: AppDatabase,
    private readonly settings: UserSettingDao,
    private readonly remote: Pick<WalletFinanceRemoteDataSource, 'getBalance'>,
    private readonly accounts: Pick<AuthStateManager, 'currentUserId'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
    private readonly guard: Guard,
  ) {
    super()
  }

  watch(): Observable<WalletBalance | null> {
    const accountId = AccountContext.currentId
    return this.database.watch(['user_settings'], async () => (await this.stored(accountId))?.balance ?? null)
  }

  /** Calls share the running request, unless only the new call is forced, or the balance was invalidated meanwhile. */
  read({ isForced = false } = {}): Promise<Result<WalletBalance>> {
    const accountId = AccountContext.currentId
    const running = this.reads.get(accountId)
    if (running && (running.isForced || !isForced)) return running.answer
    const request = crypto.randomUUID()
    const answer = this.answer(accountId, request, isForced)
    this.reads.set(accountId, { request, isForced, answer })
    return answer
  }

  async invalidate(): Promise<void> {
    const accountId = AccountContext.currentId
    this.reads.delete(accountId)
    const context = 'WalletBalanceRepository.invalidate'
    await this.guard.runBoundary(
      () =>
        this.database.transaction(async () => {
          await this.beginTurn(accountId)
          const known = await this.stored(accountId)
          if (known) await this.set(accountId, snapshotKey, toJson({ ...known, fetchedAt: new Date(0) }))
        }),
      context,
    )
  }

  private async answer(
    accountId: string,
    request: string,
    isForced: boolean,
  ): Promise<Result<WalletBalance>> {
    const still = whileCurrent(() => this.accounts.currentUserId === accountId)
    const read = async (): Promise<Result<WalletBalance>> => {
      const known = await still(this.stored(accountId))
      if (known && !isForced && this.isFresh(known)) return success(known.balance)
      if (isForced) await still(this.beginTurn(accountId))
      const turn = await still(this.findTurn(accountId))
      const balance = await still(this.remote.getBalance())
      const isStored = await this.database.transaction(async () => {
        if ((await this.findTurn(accountId)) !== turn) return false
        await this.set(accountId, snapshotKey, toJson({ balance, fetchedAt: new Date(this.time.now()) }))
        await this.beginTurn(accountId)
        return true
      })
      if (isStored) return success(balance)
      // The answer is obsolete: since the request, the balance was invalidated, or a newer request was sent or
      // answered. `read` returns the newer answer, or asks again.
      this.end(accountId, request)
      return this.read()
    }
    const answer = flatResult(await this.guard.runAsync(read, { context: 'WalletBalanceRepository.read' }))
    this.end(accountId, request)
    return answer
  }

  private end(accountId: string, request: string): void {
    if (this.reads.get(accountId)?.request === request) this.reads.delete(accountId)
  }

  /** A time in the future does not count as fresh, because it comes from a wrong clock. */
  private isFresh({ fetchedAt }: BalanceSnapshot): boolean {
    const age = this.time.now() - fetchedAt.getTime()
    return age >= 0 && age < freshTime
  }

  private async stored(accountId: string): Promise<BalanceSnapshot | null> {
    const row = await this.settings.findByUserIdAndKey(accountId, snapshotKey)
    return row && parseJson(row.value, readSnapshot)
  }

  private async findTurn(accountId: string): Promise<string | null> {
    return (await this.settings.findByUserIdAndKey(accountId, turnKey))?.value ?? null
  }

  private beginTurn(accountId: string): Promise<void> {
    return this.set(accountId, turnKey, crypto.randomUUID())
  }

  private set(accountId: string, key: string, value: string): Promise<void> {
    return this.settings.upsert({ user_account_id: accountId, setting_key: key, value })
  }
}

const toJson = (snapshot: BalanceSnapshot): string => JSON.stringify(snapshot)
