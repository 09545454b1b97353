/*
 * Runs the application without screens and exposes `phone`, through which the benchmark controls
 * it. Loading the page starts the application at once, and both methods of `phone` wait for that
 * same start. `signIn` prepares the account on a first page; `catchUp` runs on a later page with
 * the same profile and measures from that page's start until the connection is open, the newest
 * chat is readable and the messages are stored. The import below stands first so that it takes
 * effect before the other modules are evaluated.
 */
import '@/platform/async_context/install'
import { filter, firstValueFrom, startWith } from 'rxjs'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { GenerateAndRegisterIdentityUseCase } from '@/application/keys/generate_and_register_identity_use_case'
import { EventGateService } from '@/application/socket/event_gate'
import { composeApplication } from '@/composition/service_locator'
import { browserDevice } from '@/composition/start/device'
import { StartupTasks } from '@/composition/start/startup_tasks'
import { AccountContext } from '@/core/context/account_context'
import { UserAccount } from '@/domain/account/user_account'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { startDatabaseWorker } from '@/infrastructure/database/start_database_worker'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'

// The application without screens, for the measurement in `../catching_up.ts`.

/** In milliseconds; the first three from the start of the page. */
export interface Times {
  /**
   * When the event gate was first seen open.
   */
  readonly open: number
  /** When the newest chat was on the list, and a message in it could be read; 0 if no messages were sent. */
  readonly readable: number
  /**
   * When the table of private messages held exactly the expected number.
   */
  readonly complete: number
  /** The longest time in which the page could not have responded to a touch, after the newest chat was readable. */
  readonly longestTask: number
}

async function start(): Promise<ServiceLocator> {
  const databaseWorker = startDatabaseWorker()
  const device = await browserDevice({ databaseWorker, preferences: StoredPreferences.load() })
  const services = await composeApplication(device)
  // Called by hand, since no screen draws a first frame here.
  services.get(StartupTasks).runAfterFirstFrame()
  return services
}

/**
 * Begins while the module loads, so the measured times include the start of the application.
 */
const started = start()

/** Waits until the function returns true. Returns the time since the start of the page. */
async function timeUntil(isSo: () => Promise<boolean>): Promise<number> {
  // Checks again 100 ms after each failed check, so a result can be late by that pause and the
  // length of a check.
  while (!(await isSo())) await new Promise((next) => setTimeout(next, 100))
  return performance.now()
}

/**
 * False while there is no chat or none of its loaded messages can be decrypted. Relies on the chat
 * list having the newest chat first.
 */
async function canReadNewest(services: ServiceLocator, accountId: string): Promise<boolean> {
  const [newest] = await services.get(ChatRepository).getChatsPageForUser(accountId)
  if (!newest) return false
  const { peerId } = newest
  const messages = await services.get(PrivateMessageRepository).getMessages({ accountId, peerId })
  const opened = await services.get(DecryptMessageListUseCase).call(messages)
  return opened.some(({ status }) => status === 'success')
}

const phone = {
  async signIn(id: string, mobile: string, accessToken: string, refreshToken: string): Promise<void> {
    const services = await started
    await services.get(AuthStateManager).login(new UserAccount(id, mobile), accessToken, refreshToken)
    const identity = await services.get(GenerateAndRegisterIdentityUseCase).call(id)
    // Throwing rejects the call to `evaluate`, so the benchmark stops instead of measuring an
    // account without an identity.
    if (!identity.ok) throw new Error(String(identity.failure))
  },

  async catchUp(accountId: string, messages: number): Promise<Times> {
    const services = await started
    const gate = services.get(EventGateService)
    // Not awaited until the end, so that messages which become readable before the gate opens are
    // timed correctly.
    const opening = AccountContext.run(accountId, async () => {
      // The gate may be open already; without its current state, this could wait for a change that
      // never comes.
      const states = gate.stateStream.pipe(startWith(gate.getState()))
      await firstValueFrom(states.pipe(filter((state) => state === 'open')))
      return performance.now()
    })
    const readable = messages > 0 ? await timeUntil(() => canReadNewest(services, accountId)) : 0
    let longestTask = 0
    // Created only now and without buffered entries, so tasks from before the newest chat was
    // readable do not count. Browsers report tasks from 50 ms on; if there are none, the result
    // stays 0.
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) longestTask = Math.max(longestTask, duration)
    }).observe({ type: 'longtask' })
    const complete = await timeUntil(async () => {
      const stored = await services
        .get(AppDatabase)
        .first<{ count: number }>('SELECT COUNT(*) AS count FROM private_messages')
      // Without messages, an empty table meets this at the first check. A count that never equals
      // the number would keep `catchUp` waiting.
      return stored?.count === messages
    })
    return { open: await opening, readable, complete, longestTask }
  },
}

export type BenchPhone = typeof phone

// Constants of a module are not visible to `evaluate`, so `phone` has to be global.
Object.assign(globalThis, { phone })
