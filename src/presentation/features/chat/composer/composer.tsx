import AttachFileRounded from '@mui/icons-material/AttachFileRounded'
import { Box } from '@mui/material'
import { type MouseEvent, useEffect, useReducer, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects, useEmissions, useOwned } from '@/platform/state_holders/hooks'
import { coverFinger } from '@/platform/taps/cover_finger'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import { guideSilence, guideStep } from '@/presentation/shared/guide/guide_marks'
import type { PrivateMessageCubit } from '../private_message_cubit'
import { RecordingGesture } from '../voice_recording/recording_gesture'
import { RecordingOverlay } from '../voice_recording/recording_overlay'
import { VoiceButton } from '../voice_recording/voice_button'
import { attachMedia } from './attach_media'
import { ChatInputBar } from './chat_input_bar'
import type { ComposerCubit } from './composer_cubit'
import { ComposerPreview } from './composer_preview'
import { RoundAction } from './round_action'

interface ComposerProps {
  chat: PrivateMessageCubit
  createCubit: () => ComposerCubit
}

/** The bar in which the user writes, attaches files and records voice messages. */
export function Composer({ chat, createCubit }: ComposerProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const gesture = useOwned(() => new RecordingGesture(chat))
  const { text } = useCubitState(cubit)
  const isCovered = useCubitState(gesture, ({ stage }) => stage === 'locked')
  const editing = useCubitState(chat, (state) => state.editing)
  // Once an edit is saved, the draft returns and "Send" replaces "Save": a second tap there must not send the draft.
  // Unlike `useAimedAt`, this lets the first tap in a newly opened chat count.
  useEmissions(chat, (next, previous) => previous.editing?.isSaving && !next.editing && coverFinger())
  const field = useRef<HTMLTextAreaElement>(null)
  const [timesWanted, wantField] = useReducer((times: number) => times + 1, 0)
  useEffects(chat, ({ name }) => {
    if (name === 'fieldWanted') wantField()
  })
  useEffect(() => {
    if (timesWanted > 0) field.current?.focus()
  }, [timesWanted])
  useEffects(gesture, (reason) => ToastHelper.show(translate.get(reason)))

  const send = () => {
    cubit.send()
    // If the user reached the button with the Tab key, the focus returns to the field for the next message.
    if (document.activeElement instanceof HTMLButtonElement) field.current?.focus()
  }
  const attach = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    // Takes the focus from the field. Otherwise the field would get it back when the following pages close, and the
    // on-screen keyboard would open.
    field.current?.blur()
    currentTarget.focus()
    void attachMedia(navigator, chat)
  }
  return (
    <Box
      {...guideSilence(text !== '' || editing !== null)}
      sx={({ roles }) => ({ paddingBottom: 'env(safe-area-inset-bottom)', backgroundColor: roles.surface })}
    >
      <LeftToRight>
        <ComposerPreview chat={chat} text={text} onSaved={send} />
        <Box sx={{ position: 'relative' }}>
          <ChatInputBar
            ref={field}
            text={text}
            onChanged={cubit.write}
            onSend={send}
            isEditing={editing !== null}
            isSaving={editing?.isSaving ?? false}
            otherActions={
              <Box inert={isCovered} sx={{ display: 'contents' }}>
                <RoundAction
                  {...guideStep('conversation.attach')}
                  icon={AttachFileRounded}
                  label={translate.get('label.attach_media')}
                  onClick={attach}
                />
                <VoiceButton gesture={gesture} />
              </Box>
            }
          />
          <RecordingOverlay gesture={gesture} />
        </Box>
      </LeftToRight>
    </Box>
  )
}
