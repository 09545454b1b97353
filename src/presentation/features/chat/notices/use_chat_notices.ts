import { useCallback, useEffect, useRef } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator, Route } from '@/platform/navigation/navigator'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useEffects } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import type { PrivateMessageCubit } from '../private_message_cubit'
import type { RecordingFailure } from '../private_message_state'
import { showNotice, showRequestNotice } from './notice_dialog'
import { type OnboardingBuilder, offerSubscription } from './subscription_required'

type Chat = Pick<PrivateMessageCubit, 'effects' | 'state' | 'stream'>

/** Shows the notices of the chat: as a toast or snack bar where that is enough, else in a dialog. */
export function useChatNotices(chat: Chat, buildOnboarding: OnboardingBuilder): void {
  const translate = useTranslate()
  const navigator = useNavigator()
  const feedback = useSendFeedback(chat, buildOnboarding)
  useEffects(chat, (effect) => {
    if (effect.name === 'notice') ToastHelper.show(translate.get(effect.messageKey))
    if (effect.name === 'sendFeedback') feedback(effect.messageKey)
    if (effect.name === 'recordingInterrupted') ToastHelper.show(translate.get('chat.recording_interrupted'))
    if (effect.name !== 'recordingFailed') return
    const text = recordingTexts[effect.reason]
    if (text) ToastHelper.show(translate.get(text))
    if (effect.reason !== 'deniedForGood') return
    void showNotice(navigator, {
      title: 'label.permission_required',
      message: 'label.microphone_permission_permanently_denied_msg',
    })
  })
}

const recordingTexts: Partial<Record<RecordingFailure, TextKey>> = {
  denied: 'label.microphone_permission_denied',
  justAllowed: 'chat.recording_allowed',
  recordingElsewhere: 'chat.recording_first',
  failed: 'chat.recording_failed',
}

/** For both, a dialog says that the peer has to answer first. */
const requestKeys: readonly TextKey[] = ['chat.error.conversation_permission_denied', 'chat.request_sent']

/**
 * Tells the user what became of a sent message, for example that the server has refused it. The notice waits while a
 * dialog is open above the chat, and is dropped if another page covers the chat.
 */
function useSendFeedback(chat: Chat, buildOnboarding: OnboardingBuilder): (messageKey: TextKey) => void {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const waiting = useRef<TextKey>(null)
  /** The kinds of dialogs that are open. There is at most one of each. */
  const open = useRef(new Set<'request' | 'subscription'>())

  const show = useRef((_key: TextKey) => {})
  show.current = (messageKey) => {
    const kind = kindOf(messageKey)
    if (!kind) return SnackBarHelper.show(translate.get(messageKey), { type: 'error', owner: chat })
    SnackBarHelper.dismiss(chat)
    open.current.add(kind)
    const closed =
      kind === 'subscription'
        ? offerSubscription(navigator, buildOnboarding)
        : showRequestNotice(navigator, chat, { isRefused: messageKey !== 'chat.request_sent' })
    void closed.finally(() => open.current.delete(kind))
  }
  const showWaiting = useCallback(() => {
    const { current: messageKey } = waiting
    if (!messageKey || (!navigator.isCovered(route) && !isInFront(navigator, route))) return
    waiting.current = null
    if (!navigator.isCovered(route)) show.current(messageKey)
  }, [navigator, route])

  useEffect(() => {
    const subscription = navigator.routes$.subscribe(showWaiting)
    return () => subscription.unsubscribe()
  }, [navigator, showWaiting])
  useEffect(() => () => SnackBarHelper.dismiss(chat), [chat])

  return (messageKey) => {
    const kind = kindOf(messageKey)
    if (kind && open.current.has(kind)) return
    waiting.current = messageKey
    showWaiting()
  }
}

function kindOf(messageKey: TextKey): 'request' | 'subscription' | null {
  if (messageKey === 'chat.error.subscription_required') return 'subscription'
  return requestKeys.includes(messageKey) ? 'request' : null
}

/** Whether no other route covers the page. Modes are routes as well, but invisible. */
function isInFront({ openRoutes }: AppNavigator, route: Route | null): boolean {
  const above = route ? openRoutes.slice(openRoutes.indexOf(route) + 1) : openRoutes
  return above.every(({ kind }) => kind === 'mode')
}
