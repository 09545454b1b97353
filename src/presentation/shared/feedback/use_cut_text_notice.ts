import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { SnackBarHelper } from './snack_bar_helper'

/** In characters: how much of the missing text is shown, enough for the user to recognise it. */
const fewWords = 60

/**
 * Tells the user when the end of a pasted text is cut off because the field is full: browsers do that silently. Works
 * for all fields except passwords, whether the text is pasted from a menu, inserted by the keyboard's own clipboard, or
 * dropped.
 */
export function useCutTextNotice(): void {
  const translate = useTranslate()
  useEffect(() => {
    const tell = ({ target, data, isComposing }: InputEvent) => {
      const isField = target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement
      // Single typed letters need no notice: the user sees that the field is full.
      if (!isField || target.maxLength < 0 || !data || data.length < 2 || isComposing) return
      const { value, selectionStart, selectionEnd, maxLength: most } = target
      const room = most - value.length + (selectionEnd ?? 0) - (selectionStart ?? 0)
      const missing = data.replaceAll('\r\n', '\n').slice(Math.max(0, room))
      if (missing === '' || target.type === 'password') return
      const words = missing.length > fewWords ? `${missing.slice(0, fewWords)}…` : missing
      SnackBarHelper.show(translate.get('errors.text_cut', { most, words }), { type: 'warning' })
    }
    document.addEventListener('beforeinput', tell)
    return () => document.removeEventListener('beforeinput', tell)
  }, [translate])
}
