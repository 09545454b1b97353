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
  /** Marks the field and answers the text of its error. */
  check(): string | null
}

/** What in a field can have the focus. */
const controls = 'input:enabled, textarea:enabled, button:enabled'

/** The fields of one form, which are looked at together when the user is done, not while typing. */
export class AppFormState {
  private readonly fields = new Set<FormField>()

  /** Returns the way to take the field out again. */
  add(field: FormField): () => void {
    this.fields.add(field)
    return () => this.fields.delete(field)
  }

  /** Whether all fields are right. If not, the first wrong one takes the focus and a snack bar tells why. */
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
/** For fields whose value is another one than at first. Returns the way to take that back. */
export const ChangeContext = createContext<() => () => void>(() => () => {})

/** A form to validate: give it to the `AppForm` around the fields, and ask it to `validate` before saving. */
export function useAppForm(): AppFormState {
  return useState(() => new AppFormState())[0]
}

interface AppFormProps {
  /** From `useAppForm`; only with it can the form be validated. */
  form?: AppFormState
  /** Until that is done, its dialog does not close. */
  isSaving?: boolean
  /** What the keyboard's action key does in the last field; in the others it moves to the next one. */
  onSubmitted?: () => void
  children: ReactNode
}

/**
 * Fields that belong together: the keyboard's action key leads from one to the next. A dialog or sheet asks before it
 * closes over what was filled in.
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
        {/*
         * Password managers look for a real form. Unless it forbids that, the browser keeps weights and amounts for
         * itself, and offers them to the next account; if the fields did, phones would suggest no words.
         */}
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
