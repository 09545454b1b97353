import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { SnackBarHelper } from './snack_bar_helper'

/** In characters: enough to find the place. */
const fewWords = 60

/**
 * Browsers leave out without a word what does not fit into a field. So whoever pastes a text is told, in whichever field,
 * and whether it comes from a menu, from the keyboard's own clipboard or is dropped there.
 */
export function useCutTextNotice(): void {
  const translate = useTranslate()
  useEffect(() => {
    const tell = ({ target, data, isComposing }: InputEvent) => {
      const isField = target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement
      // Whoever writes letter by letter sees that there is no more room.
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
