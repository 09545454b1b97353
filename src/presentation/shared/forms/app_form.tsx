import {
  createContext,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useCallback,
  useState,
} from 'react'
import { useRoute } from '@/platform/navigation/navigator_view'
import { useUnsavedChanges } from '@/presentation/shared/dialogs/use_unsaved_changes'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { isActionKey } from './is_action_key'

interface FormField {
  element: RefObject<HTMLElement | null>
  /** Returns the text of the field's error, and marks the field; null if its value is valid. */
  check(): string | null
}

/** The elements of a field that can have the focus. */
const controls = 'input:enabled, textarea:enabled, button:enabled'

/** The fields of one form. They are validated together when the user is done, not while typing. */
export class AppFormState {
  private readonly fields = new Set<FormField>()

  /** Returns a function that removes the field. */
  add(field: FormField): () => void {
    this.fields.add(field)
    return () => this.fields.delete(field)
  }

  /** Returns whether all fields are valid. If not, focuses the first invalid one and shows its error in a snack bar. */
  validate(): boolean {
    const fields = [...this.fields].sort(byPlace)
    const errors = fields.map((field) => field.check())
    const wrong = fields[errors.findIndex((error) => error !== null)]
    wrong?.element.current?.querySelector<HTMLElement>(controls)?.focus()
    return SnackBarHelper.validateForm(errors)
  }
}

function byPlace(one: FormField, other: FormField): number {
  if (!one.element.current || !other.element.current) return 0
  const place = one.element.current.compareDocumentPosition(other.element.current)
  return place & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1
}

export const FormContext = createContext<AppFormState | null>(null)
/** Counts a changed field. Returns a function to call once the field has its first value again, or is unmounted. */
export const ChangeContext = createContext<() => () => void>(() => () => {})

/** Creates the state of a validated form. Pass it to the `AppForm`, and call `validate` before saving. */
export function useAppForm(): AppFormState {
  return useState(() => new AppFormState())[0]
}

interface AppFormProps {
  /** From `useAppForm`; only with it can the form be validated. */
  form?: AppFormState
  /** While this is true, the user cannot leave the form. */
  isSaving?: boolean
  /**
   * Called for the keyboard's action key in the last field. In the others, that key moves to the next field. Fields of
   * several lines have no such key.
   */
  onSubmitted?: () => void
  children: ReactNode
}

/**
 * Fields that belong together: the keyboard's action key moves from one to the next. In a dialog or sheet with changed
 * fields, "back" and a tap beside it ask before they close it.
 */
export function AppForm({ form, isSaving, onSubmitted, children }: AppFormProps) {
  const route = useRoute()
  const [changes, setChanges] = useState(0)
  const countChange = useCallback(() => {
    setChanges((count) => count + 1)
    return () => setChanges((count) => count - 1)
  }, [])
  useUnsavedChanges({ isDirty: changes > 0 && route?.kind !== 'page', isSaving })
  const nameKey = ({ target, currentTarget }: FocusEvent<HTMLFormElement>) => {
    if (target instanceof HTMLInputElement) {
      target.enterKeyHint ||= fieldAfter(target, currentTarget) ? 'next' : 'done'
    }
  }
  const moveOn = (event: KeyboardEvent<HTMLFormElement>) => {
    const { target, currentTarget } = event
    if (!isActionKey(event) || !(target instanceof HTMLInputElement)) return
    event.preventDefault()
    const next = fieldAfter(target, currentTarget)
    if (next) next.focus()
    else if (onSubmitted) onSubmitted()
    else target.blur()
  }
  return (
    <FormContext value={form ?? null}>
      <ChangeContext value={countChange}>
        {/* A real form, because password managers look for one. Its `autoComplete` keeps the browser from storing
            weights and amounts, which it would offer to the next account. On the fields themselves, `autoComplete`
            would also turn off the word suggestions of phones. */}
        <form
          autoComplete="off"
          noValidate
          style={{ display: 'contents' }}
          onSubmit={(event) => event.preventDefault()}
          onFocus={nameKey}
          onKeyDown={moveOn}
        >
          {children}
        </form>
      </ChangeContext>
    </FormContext>
  )
}

function fieldAfter(field: HTMLElement, form: HTMLFormElement): HTMLElement | undefined {
  const fields = [...form.querySelectorAll<HTMLElement>(':read-write')]
  return fields[fields.indexOf(field) + 1]
}
