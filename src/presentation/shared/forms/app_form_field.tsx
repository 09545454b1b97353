import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useTranslate } from '@/core/texts/translate'
import { equalValues } from '@/platform/state_holders/equal_values'
import { VisuallyHidden } from '@/presentation/shared/layout/visually_hidden'
import { ChangeContext, FormContext } from './app_form'

/** What is wrong with a value, as a text key or a finished text. Null or undefined if the value is valid. */
export type FieldError = string | null | undefined

export interface FormValue<T> {
  value: T
  /**
   * Checks the value when the form around the field is validated. An error turns the field red, and the first error of
   * the form is shown in a snack bar.
   */
  validate?: (value: T) => FieldError
}

interface AppFormFieldProps<T> extends FormValue<T> {
  /** One control or several: text fields, picker fields, choice tiles. */
  children: ReactNode
}

const ErrorContext = createContext<string | undefined>(undefined)

/** Makes its controls one field of the surrounding form. A refused value is marked until it changes or is valid. */
export function AppFormField<T>({ value, validate, children }: AppFormFieldProps<T>) {
  const form = useContext(FormContext)
  const translate = useTranslate()
  // Fields inside of another one form a single value. If that is invalid, all of them are marked.
  const groupErrorId = useContext(ErrorContext)
  const id = useId()
  const element = useRef<HTMLDivElement>(null)
  if (validate && !form)
    throw new Error('A field with "validate" needs an AppForm with its "form" around it.')
  const [first] = useState(value)
  const isChanged = !equalValues(first, value)
  const countChange = useContext(ChangeContext)
  useEffect(() => (isChanged ? countChange() : undefined), [isChanged, countChange])
  const [refused, setRefused] = useState<{ value: T } | null>(null)
  const findError = () => {
    const error = validate?.(value)
    return error ? translate.getByName(error) : null
  }
  const check = useRef<() => string | null>(() => null)
  check.current = () => {
    const error = findError()
    setRefused(error === null ? null : { value })
    return error
  }
  useLayoutEffect(() => form?.add({ element, check: () => check.current() }), [form])
  const error = refused && equalValues(refused.value, value) ? findError() : null
  return (
    <ErrorContext value={error === null ? groupErrorId : id}>
      <div ref={element} style={fieldStyle}>
        {children}
        {error !== null && <VisuallyHidden id={id}>{error}</VisuallyHidden>}
      </div>
    </ErrorContext>
  )
}

/** Makes fields that are side by side equally high. */
const fieldStyle = {
  position: 'relative',
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  width: '100%',
  minWidth: 0,
} as const

/** For controls: returns the id of the element with the error of their field, or undefined if there is none. */
export function useFieldErrorId(): string | undefined {
  return useContext(ErrorContext)
}
