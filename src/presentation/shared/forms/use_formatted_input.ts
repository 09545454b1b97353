import { type ChangeEvent, type CompositionEvent, useRef, useState } from 'react'
import type { EditingValue, InputFormatter } from './input_formatter'

type TextInput = HTMLInputElement | HTMLTextAreaElement

/**
 * Applies a formatter to each edit of a text field, and keeps the caret where the formatter puts it. While an input
 * method composes a text, the field shows it unformatted, because a rewrite would break the composition. The owner gets
 * the formatted text all the same.
 */
export function useFormattedInput(
  value: string,
  onChanged: (text: string) => void,
  formatter?: InputFormatter,
) {
  const [composed, setComposed] = useState<string | null>(null)
  const isComposing = useRef(false)

  const edit = (input: TextInput) => {
    const next = { text: input.value, caret: input.selectionEnd ?? input.value.length }
    const result = formatter?.formatEditUpdate(before(value, next), next) ?? next
    if (isComposing.current) {
      setComposed(next.text)
    } else {
      setComposed(null)
      // Written directly, because the next rendering would move the caret to the end.
      if (result.text !== next.text) {
        input.value = result.text
        input.setSelectionRange(result.caret, result.caret)
      }
    }
    if (result.text !== value) onChanged(result.text)
  }

  return {
    value: composed ?? value,
    onChange: ({ target }: Pick<ChangeEvent<TextInput>, 'target'>) => edit(target),
    onCompositionStart: () => {
      isComposing.current = true
    },
    onCompositionEnd: (event: CompositionEvent<TextInput>) => {
      isComposing.current = false
      edit(event.currentTarget)
    },
  }
}

/** Returns the field as it was before an edit. The text after the caret was the same then as now. */
function before(text: string, next: EditingValue): EditingValue {
  return { text, caret: Math.max(0, text.length - (next.text.length - next.caret)) }
}
