import CheckRounded from '@mui/icons-material/CheckRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import LightbulbOutlined from '@mui/icons-material/LightbulbOutlined'
import { Box, CircularProgress, InputBase, Typography } from '@mui/material'
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { lightDark } from '@/core/theme/light_dark'
import { animate, isMotionReduced } from '@/platform/motion/animate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { wait } from '@/platform/promises/wait'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { FieldError } from './app_form_field'
import { FieldCard } from './field_card'
import { FormActionBar } from './form_action_bar'
import type { InputFormatter } from './input_formatter'
import { isActionKey } from './is_action_key'
import { LengthMeter } from './length_meter'
import { useFormattedInput } from './use_formatted_input'

interface EditFieldRequesterProps {
  /** The text that is saved now. */
  initialValue: string
  /** Saves the trimmed text, and tells the user if that fails. Returns whether it worked; null if that is unknown. */
  save: (text: string) => Promise<boolean | null>
  /**
   * Returns a comment on a new valid text, such as "this name is taken"; may be empty. Called when the user stops
   * typing.
   */
  judge?: (text: string) => Promise<string>
  pageTitle: string
  fieldTitle: string
  description: string
  maxLength: number
  /** Shorter texts are not checked while the user types. */
  minLength: number
  validate?: (text: string) => FieldError
  formatter?: InputFormatter
  /** Allows several lines. */
  maxLines?: number
}

interface Answer {
  /** The text that the answer is about. Null if the answer is shown whatever the field contains. */
  about: string | null
  /** Null while the answer is awaited. */
  message: string | null
}

const typingPause = 700
const timeToRead = 700

/** A page for editing one short text of the user's profile. Saving closes it, unless that fails. */
export function EditFieldRequester({
  initialValue,
  save,
  judge,
  pageTitle,
  fieldTitle,
  description,
  maxLength,
  minLength,
  validate,
  formatter,
  maxLines,
}: EditFieldRequesterProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose<boolean>()
  const input = useRef<HTMLTextAreaElement>(null)
  const card = useRef<HTMLDivElement>(null)
  const [text, setText] = useState(initialValue)
  const [answer, setAnswer] = useState<Answer | null>(null)
  const [isSaving, setSaving] = useState(false)
  /**
   * Whether a new text may have reached the service although the answer was lost. Then the old text counts as a change,
   * too.
   */
  const [isChangeOpen, setChangeOpen] = useState(false)
  const field = useFormattedInput(text, setText, formatter)
  // A pasted text can have several lines even if only one is allowed.
  const trim = (words: string) => (maxLines ? words : words.replaceAll('\n', ' ')).trim()
  const trimmed = trim(text)
  const saved = trim(initialValue)
  const isChanged = isChangeOpen || trimmed !== saved

  const findError = () => {
    const error = validate?.(trimmed)
    return error ? translate.getByName(error) : null
  }

  const begin = useEffectEvent(() => {
    input.current?.focus()
    input.current?.setSelectionRange(trimmed.length, trimmed.length)
  })
  useEffect(() => begin(), [])

  const ask = useEffectEvent(async () => {
    if (trimmed.length < minLength) return
    const error = findError()
    if (error) SnackBarHelper.show(error, { type: 'error' })
    if (error || !judge) return
    setAnswer({ about: trimmed, message: null })
    const message = await judge(trimmed)
    // This answer may come after the one about a newer text.
    setAnswer((now) => (now?.about === trimmed ? { about: trimmed, message } : now))
  })
  useEffect(() => {
    if (trimmed === saved) return
    const timer = setTimeout(() => void ask(), typingPause)
    return () => clearTimeout(timer)
  }, [trimmed, saved])

  const submit = async () => {
    if (!SnackBarHelper.validateForm([findError()])) {
      if (card.current) shake(card.current)
      input.current?.focus()
      return
    }
    input.current?.blur()
    if (!isChanged) return close(true)
    setSaving(true)
    const isSaved = await save(trimmed).finally(() => setSaving(false))
    if (isSaved === null) setChangeOpen(true)
    if (!isSaved) return
    setAnswer({ about: null, message: translate.get('label.operation_successfully') })
    await wait(timeToRead)
    close(true)
  }
  const isSaved = answer !== null && answer.about === null
  useUnsavedChanges({ isDirty: isChanged && !isSaved, isSaving, save: submit })
  const endWithoutNewLine = (event: KeyboardEvent) => {
    if (!isActionKey(event) || maxLines) return
    event.preventDefault()
    input.current?.blur()
  }

  return (
    <AppScaffold
      title={pageTitle}
      bottom={
        <FormActionBar
          primaryIcon={CheckRounded}
          busy={isSaving}
          onPrimary={submit}
          onSecondary={() => navigator.back()}
        />
      }
    >
      <Box sx={{ display: 'grid', gap: '16px', maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <FieldCard ref={card} title={fieldTitle}>
          <InputBase
            fullWidth
            multiline
            minRows={1}
            maxRows={maxLines && maxLines >= 4 ? maxLines : 2}
            placeholder={fieldTitle}
            inputRef={input}
            value={field.value}
            onChange={field.onChange}
            onKeyDown={endWithoutNewLine}
            slotProps={{
              input: {
                'aria-label': fieldTitle,
                maxLength,
                readOnly: isSaving || isSaved,
                enterKeyHint: maxLines ? 'enter' : 'done',
                onCompositionStart: field.onCompositionStart,
                onCompositionEnd: field.onCompositionEnd,
              },
            }}
            sx={({ roles, typography }) => ({
              ...typography.bodyLarge,
              marginBottom: '12px',
              padding: 0,
              fontSize: '0.9375rem',
              lineHeight: 1.5,
              color: withAlpha(roles.onSurface, 0.92),
              caretColor: roles.primary,
              // The card around the field shows the focus.
              '&.Mui-focused': { outline: 'none' },
              '& textarea': { scrollMargin: '20px' },
              '& textarea::placeholder': { color: withAlpha(roles.onSurfaceVariant, 0.45), opacity: 1 },
            })}
          />
          <LengthMeter length={trimmed.length} maxLength={maxLength} />
        </FieldCard>
        {answer && answer.message !== '' && (answer.about === null || answer.about === trimmed) && (
          <AnswerCard message={answer.message} />
        )}
        <DescriptionCard text={description} />
      </Box>
    </AppScaffold>
  )
}

function AnswerCard({ message }: { message: string | null }) {
  return (
    <Box
      role="status"
      sx={({ roles }) => ({
        padding: '16px',
        overflow: 'hidden',
        border: `1px solid ${withAlpha(roles.primary, 0.18)}`,
        borderRadius: '20px',
        backgroundColor: lightDark(
          withAlpha(roles.primaryContainer, 0.35),
          withAlpha(roles.primaryContainer, 0.18),
        ),
      })}
    >
      <Box
        key={message}
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: '12px',
          transition: 'all 350ms cubic-bezier(0.215, 0.61, 0.355, 1)',
          '@starting-style': { opacity: 0, translate: '0 15%' },
        }}
      >
        {message === null ? (
          <CircularProgress size={20} thickness={5.5} />
        ) : (
          <>
            <InfoOutlined color="primary" sx={{ fontSize: 20 }} />
            <Typography
              variant="bodyMedium"
              sx={({ roles }) => ({ flex: 1, lineHeight: 1.75, color: roles.onSurface })}
            >
              {message}
            </Typography>
          </>
        )}
      </Box>
    </Box>
  )
}

function DescriptionCard({ text }: { text: string }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'start',
        gap: '12px',
        padding: '16px',
        border: `1px solid ${withAlpha(roles.outlineVariant, 0.12)}`,
        borderRadius: '20px',
        backgroundColor: lightDark(
          withAlpha(roles.secondaryContainer, 0.25),
          withAlpha(roles.secondaryContainer, 0.15),
        ),
      })}
    >
      <Box
        sx={({ roles }) => ({
          display: 'flex',
          padding: '7px',
          borderRadius: '10px',
          backgroundColor: withAlpha(roles.secondary, 0.15),
        })}
      >
        <LightbulbOutlined color="secondary" sx={{ fontSize: 18 }} />
      </Box>
      <Typography
        variant="bodyMedium"
        sx={({ roles }) => ({ flex: 1, lineHeight: 1.7, color: withAlpha(roles.onSurfaceVariant, 0.9) })}
      >
        {text}
      </Typography>
    </Box>
  )
}

function shake(element: HTMLElement): void {
  if (isMotionReduced()) return
  animate(
    element,
    [
      { translate: '0', easing: 'ease-out' },
      { translate: '8px', offset: 1 / 6, easing: 'ease-in-out' },
      { translate: '-8px', offset: 1 / 2, easing: 'ease-in-out' },
      { translate: '8px', offset: 5 / 6, easing: 'ease-in' },
      { translate: '0' },
    ],
    400,
  )
}
