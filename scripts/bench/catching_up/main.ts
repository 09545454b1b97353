import '@/platform/async_context/install'
import { filter, firstValueFrom, map, startWith } from 'rxjs'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { EventGateService } from '@/application/abstractions/socket/event_gate'
import { GenerateAndRegisterIdentityUseCase } from '@/application/use_cases/identity/generate_and_register_identity_use_case'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { browserDevice } from '@/composition/device'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/startup_tasks'
import { AccountContext } from '@/core/context/account_context'
import { UserAccount } from '@/domain/entities/account/user_account'
import { ChatRepository } from '@/domain/repositories/chat_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { startDatabaseWorker } from '@/infrastructure/data_sources/local/database/start_database_worker'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'

// The application without screens, for the script beside this folder.

const started = start()

async function start() {
  const device = await browserDevice({
    databaseWorker: startDatabaseWorker(),
    preferences: StoredPreferences.load(),
  })
  const services = await composeApplication(device)
  services.get(StartupTasks).runAfterFirstFrame()
  return services
}

/** From the start of the page, in milliseconds. */
export interface Times {
  /** The connection is in use. */
  open: number
  /** The newest chat was on the list, and its messages could be read. */
  readable: number
  /** Everything has come. */
  complete: number
  /** The longest time for which the page could not have answered a touch. */
  longestTask: number
  /** How long a page of messages took to read meanwhile, at worst. */
  longestRead: number
}

const phone = {
  async signIn(id: string, mobile: string, accessToken: string, refreshToken: string): Promise<void> {
    const services = await started
    await services.get(AuthStateManager).login(new UserAccount(id, mobile), accessToken, refreshToken)
    const identity = await services.get(GenerateAndRegisterIdentityUseCase).call(id)
    if (!identity.ok) throw new Error(String(identity.failure))
  },

  async catchUp(accountId: string, messages: number): Promise<Times> {
    const times: Times = { open: 0, readable: 0, complete: 0, longestTask: 0, longestRead: 0 }
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) times.longestTask = Math.max(times.longestTask, duration)
    }).observe({ type: 'longtask', buffered: true })
    const services = await started
    const gate = services.get(EventGateService)
    const opening = AccountContext.run(accountId, () =>
      firstValueFrom(
        gate.stateStream.pipe(
          startWith(gate.getState()),
          filter((state) => state === 'open'),
          map(() => performance.now()),
        ),
      ),
    )
    const database = services.get(AppDatabase)
    await database.first('SELECT 1')
    while (times.complete === 0) {
      const before = performance.now()
      const [chat] = await services
        .get(ChatRepository)
        .getChatsPageForUser(accountId)
        .then((found) => (found.ok ? found.value : []))
      if (chat) {
        const page = await services
          .get(PrivateMessageRepository)
          .getMessages({ accountId, peerId: chat.peerId })
        times.longestRead = Math.max(times.longestRead, performance.now() - before)
        if (times.readable === 0) {
          const opened = await services.get(DecryptMessageListUseCase).call(page)
          if (opened.some(({ status }) => status === 'success')) times.readable = performance.now()
        }
      }
      const stored = await database.first<{ count: number }>('SELECT COUNT(*) AS count FROM private_messages')
      if (stored?.count === messages) times.complete = performance.now()
      await new Promise((next) => setTimeout(next, 100))
    }
    times.open = await opening
    return times
  },
}

export type BenchPhone = typeof phone

Object.assign(globalThis, { phone })
