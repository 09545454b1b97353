import { Box, useForkRef } from '@mui/material'
import { type KeyboardEvent, type MouseEvent, type Ref, useEffect, useRef, useState } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import type { ColorRoles } from '@/core/theme/color_roles'
import { withAlpha } from '@/core/theme/colors'
import { CodeFormatter } from './code_formatter'
import { useFormattedInput } from './use_formatted_input'

const codeLength = 6
const formatter = new CodeFormatter(codeLength)
const boxes = Array.from({ length: codeLength }, (_, index) => index)

interface CodeFieldProps {
  /** The input element, for example to focus it. */
  ref?: Ref<HTMLInputElement>
  /** The digits that were entered so far, as 0 to 9 in every language. */
  value: string
  onChanged: (code: string) => void
  /** Called with the whole code when its last digit has been entered. */
  onCompleted: (code: string) => void
  enabled?: boolean
  /** Focuses the field whenever it becomes enabled. */
  autoFocus?: boolean
}

/**
 * A field for the one-time code of a text message, with a box for each digit. Behind the boxes is a single text field.
 * So the browser can fill it, a code can be pasted, and deleting works on keyboards that do not report which key was
 * pressed.
 */
export function CodeField({
  ref,
  value,
  onChanged,
  onCompleted,
  enabled = true,
  autoFocus = false,
}: CodeFieldProps) {
  const translate = useTranslate()
  const input = useRef<HTMLInputElement>(null)
  const inputRef = useForkRef(input, ref)
  const [activeBox, setActiveBox] = useState<number | null>(null)
  const isCompleting = useRef(false)

  useEffect(() => {
    if (enabled && autoFocus) input.current?.focus()
  }, [enabled, autoFocus])

  /** Selects the digit in the box, so that the next typed digit replaces it. */
  const goTo = (box: number) => input.current?.setSelectionRange(box, box + 1)

  const field = useFormattedInput(
    value,
    (code) => {
      // Leaving the field ends the composition of an input method, which reports the same code once more.
      if (isCompleting.current) return
      onChanged(code)
      const caret = input.current?.selectionEnd ?? codeLength
      if (caret < code.length && code.length >= value.length) goTo(caret)
      if (caret < codeLength || code.length < codeLength) return
      isCompleting.current = true
      onCompleted(code)
      if (document.activeElement === input.current) input.current?.blur()
      isCompleting.current = false
    },
    formatter,
  )
  const goToTapped = ({ clientX, currentTarget }: MouseEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    goTo(Math.floor(((clientX - left) / width) * codeLength))
  }
  const goByKey = (event: KeyboardEvent) => {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (step === undefined || activeBox === null) return
    event.preventDefault()
    goTo(Math.max(0, activeBox + step))
  }
  const showPlace = () => setActiveBox(Math.min(input.current?.selectionStart ?? 0, codeLength - 1))

  return (
    <Box dir="ltr" sx={{ containerType: 'inline-size' }}>
      <Box sx={rowStyle}>
        {boxes.map((box) => (
          <Box
            key={box}
            aria-hidden
            sx={({ roles, typography }) => ({
              ...typography.titleLarge,
              ...boxStyle(roles, enabled, box === activeBox, box < value.length),
            })}
          >
            <span>{localDigits(value.charAt(box), translate.language)}</span>
          </Box>
        ))}
        <Box
          {...field}
          ref={inputRef}
          component="input"
          disabled={!enabled}
          aria-label={translate.get('label.verification_code')}
          autoComplete="one-time-code"
          inputMode="numeric"
          enterKeyHint="done"
          onFocus={showPlace}
          onSelect={showPlace}
          onBlur={() => setActiveBox(null)}
          onClick={goToTapped}
          onKeyDown={goByKey}
          sx={{
            position: 'absolute',
            inset: 0,
            border: 0,
            padding: 0,
            fontSize: 16,
            opacity: 0,
            cursor: 'text',
          }}
        />
      </Box>
    </Box>
  )
}

const rowStyle = {
  '--gap': '8px',
  '--largest': '46px',
  '@container (width > 400px)': { '--largest': '52px' },
  '@container (width > 600px)': { '--largest': '60px', '--gap': '12px' },
  '--size': 'min(var(--largest), (100cqw - 6 * var(--gap)) / 6)',
  position: 'relative',
  display: 'flex',
  gap: 'var(--gap)',
  width: 'fit-content',
  marginInline: 'auto',
}

function boxStyle(roles: ColorRoles, enabled: boolean, isActive: boolean, isFilled: boolean) {
  const state = !enabled
    ? {
        borderColor: withAlpha(roles.outline, 0.3),
        backgroundColor: withAlpha(roles.surfaceContainerHighest, 0.3),
        color: withAlpha(roles.onSurface, 0.38),
      }
    : isActive
      ? {
          borderColor: roles.primary,
          boxShadow: `inset 0 0 0 1px ${roles.primary}, 0 4px 12px ${withAlpha(roles.primary, 0.2)}`,
        }
      : isFilled
        ? { borderColor: withAlpha(roles.primary, 0.5), backgroundColor: withAlpha(roles.primary, 0.06) }
        : { borderColor: withAlpha(roles.outline, 0.5) }
  return {
    display: 'grid',
    placeItems: 'center',
    width: 'var(--size)',
    height: 'var(--size)',
    border: '1px solid',
    borderRadius: '12px',
    backgroundColor: roles.surface,
    color: roles.onSurface,
    fontSize: 'min(1.375rem, 0.6 * var(--size))',
    fontWeight: 600,
    transition: 'all 200ms',
    // Centres the digit itself, not its line.
    '& > span': { textBox: 'trim-both cap alphabetic' },
    ...state,
  }
}
