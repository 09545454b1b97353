import '@/platform/async_context/install'
import { Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { GenerateAndRegisterIdentityUseCase } from '@/application/use_cases/identity/generate_and_register_identity_use_case'
import { browserDevice } from '@/composition/device'
import { createPrivateMessageBloc } from '@/composition/pages/private_message_holders'
import { composeApplication } from '@/composition/service_locator'
import { StartupTasks } from '@/composition/startup_tasks'
import { AppThemeProvider } from '@/core/theme/app_theme_provider'
import { UserAccount } from '@/domain/entities/account/user_account'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { startDatabaseWorker } from '@/infrastructure/data_sources/local/database/start_database_worker'
import { useOwned } from '@/platform/bloc/hooks'
import { AppNavigator } from '@/platform/navigation/navigator'
import { NavigatorView } from '@/platform/navigation/navigator_view'
import { StoredPreferences } from '@/platform/preferences/stored_preferences'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { MessageList } from '@/presentation/features/private_message/message_list/message_list'
import type { PrivateMessageBloc } from '@/presentation/features/private_message/private_message_bloc'
import {
  LoadMoreEvent,
  SendMessageEvent,
} from '@/presentation/features/private_message/private_message_event'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'

// The application with nothing but the messages of a chat, for the measurement beside this folder.

const navigator = new AppNavigator()

async function start() {
  const databaseWorker = startDatabaseWorker()
  const device = await browserDevice({ databaseWorker, preferences: StoredPreferences.load() })
  const services = await composeApplication(device)
  services.get(StartupTasks).runAfterFirstFrame()
  const root = document.getElementById('root')
  if (root) {
    createRoot(root).render(
      <ServicesContext value={services}>
        <AppThemeProvider mode="light" language="fa">
          <NavigatorView navigator={navigator} home={<AppScaffold title="Home">{null}</AppScaffold>} />
        </AppThemeProvider>
      </ServicesContext>,
    )
  }
  return services
}

const started = start()

const nextFrame = () => new Promise((begun) => requestAnimationFrame(begun))
const nextTask = () => new Promise((begun) => setTimeout(begun))

/** Milliseconds until what `begin` brings to the screen is painted. */
async function timeToSee(isThere: () => boolean, begin: () => void): Promise<number> {
  await nextFrame()
  const from = performance.now()
  await new Promise<void>((seen) => {
    const observer = new MutationObserver(() => {
      if (!isThere()) return
      observer.disconnect()
      seen()
    })
    observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    begin()
  })
  await nextFrame()
  // The frame is painted before the next task.
  await nextTask()
  return performance.now() - from
}

const has = (selector: string) => document.querySelector(selector) !== null

let chat: PrivateMessageBloc | undefined

function Chat({ createBloc }: { createBloc: () => PrivateMessageBloc }) {
  chat = useOwned(createBloc)
  return (
    <AppScaffold fixed title="Chat">
      <MessageList chat={chat} />
    </AppScaffold>
  )
}

const open = (page: ReactNode) => void navigator.push(() => page)

const bench = {
  async signIn(id: string, mobile: string, accessToken: string, refreshToken: string): Promise<void> {
    const services = await started
    await services.get(AuthStateManager).login(new UserAccount(id, mobile), accessToken, refreshToken)
    const identity = await services.get(GenerateAndRegisterIdentityUseCase).call(id)
    if (!identity.ok) throw new Error(String(identity.failure))
  },

  async countMessages(): Promise<number> {
    const sql = 'SELECT COUNT(*) AS count FROM private_messages'
    const stored = await (await started).get(AppDatabase).first<{ count: number }>(sql)
    return stored?.count ?? 0
  },

  openEmptyPage: () =>
    timeToSee(
      () => has('[data-least]'),
      () =>
        open(
          <AppScaffold fixed title="Page">
            <Typography data-least>The least that a page can show</Typography>
          </AppScaffold>,
        ),
    ),

  async openChat(accountId: string, peerId: string): Promise<number> {
    const { get } = await started
    const createBloc = () => createPrivateMessageBloc(get, { accountId, peerId })
    return timeToSee(
      () => has('[data-message]'),
      () => open(<Chat createBloc={createBloc} />),
    )
  },

  /** Scrolls back to the first message, so to speak. */
  async readAll(): Promise<void> {
    while (chat && chat.state.olderHistory !== 'complete') {
      chat.add(new LoadMoreEvent())
      await nextTask()
    }
  },

  send: (text: string) =>
    timeToSee(
      () => [...document.querySelectorAll('[data-message]')].some((row) => row.textContent?.includes(text)),
      () => chat?.add(new SendMessageEvent(text)),
    ),

  async closePage(): Promise<void> {
    navigator.popToFirst()
    await new Promise((rested) => setTimeout(rested, 200))
  },
}

export type Bench = typeof bench

Object.assign(globalThis, { bench })
