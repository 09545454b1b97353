import { Box } from '@mui/material'
import { useEffect, useRef } from 'react'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import type { PrivateMessageBloc } from '../private_message_bloc'
import { ChatInputBar } from './chat_input_bar'
import type { ComposerCubit } from './composer_cubit'

interface ComposerProps {
  chat: PrivateMessageBloc
  createCubit: () => ComposerCubit
}

/** Where everything begins that the user sends. */
export function Composer({ chat, createCubit }: ComposerProps) {
  const cubit = useOwned(createCubit)
  const text = useBlocState(cubit, (state) => state.text)
  const editing = useBlocState(chat, (state) => state.editing)
  const field = useRef<HTMLTextAreaElement>(null)
  const editedId = editing?.message.localId
  useEffect(() => {
    if (editedId !== undefined) field.current?.focus()
  }, [editedId])

  return (
    <LeftToRight>
      <Box sx={({ roles }) => ({ position: 'relative', backgroundColor: roles.surface })}>
        <ChatInputBar
          ref={field}
          text={text}
          onChanged={cubit.write}
          onSend={() => {
            cubit.send()
            // Whoever has gone to the button with the keyboard goes on writing.
            if (document.activeElement instanceof HTMLButtonElement) field.current?.focus()
          }}
          isEditing={editing !== null}
          isSaving={editing?.isSaving ?? false}
          otherActions={null}
        />
      </Box>
    </LeftToRight>
  )
}
