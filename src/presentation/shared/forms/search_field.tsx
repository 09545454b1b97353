import CloseRounded from '@mui/icons-material/CloseRounded'
import SearchRounded from '@mui/icons-material/SearchRounded'
import { IconButton } from '@mui/material'
import { type ComponentProps, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { AppTextField } from './app_text_field'

type SearchFieldProps = Omit<ComponentProps<typeof AppTextField>, 'ref' | 'leadingIcon' | 'trailing'>

/** A field for a search, with a button that clears it. */
export function SearchField(props: SearchFieldProps) {
  const { value, onChanged } = props
  const translate = useTranslate()
  const field = useRef<HTMLInputElement>(null)
  const clear = () => {
    onChanged('')
    field.current?.focus()
  }
  return (
    // Keeps the browser from storing what was searched for, as in `AppForm`.
    <form autoComplete="off" onSubmit={(event) => event.preventDefault()}>
      <AppTextField
        {...props}
        ref={field}
        leadingIcon={SearchRounded}
        trailing={
          value && (
            <IconButton aria-label={translate.get('label.search.clear')} onClick={clear}>
              <CloseRounded />
            </IconButton>
          )
        }
      />
    </form>
  )
}
