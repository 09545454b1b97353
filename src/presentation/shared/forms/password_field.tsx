import LockOutlined from '@mui/icons-material/LockOutlined'
import VisibilityOffOutlined from '@mui/icons-material/VisibilityOffOutlined'
import VisibilityOutlined from '@mui/icons-material/VisibilityOutlined'
import { IconButton } from '@mui/material'
import { type ComponentProps, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { AppTextField } from './app_text_field'

type PasswordFieldProps = Pick<
  ComponentProps<typeof AppTextField>,
  | 'ref'
  | 'value'
  | 'onChanged'
  | 'label'
  | 'hint'
  | 'enabled'
  | 'autoComplete'
  | 'autoFocus'
  | 'helperText'
  | 'validate'
>

/**
 * A password that is hidden until the user asks to see it. The field does not trim it or cut it off: that would change
 * it.
 */
export function PasswordField(props: PasswordFieldProps) {
  const translate = useTranslate()
  const [isShown, setShown] = useState(false)
  const Eye = isShown ? VisibilityOffOutlined : VisibilityOutlined
  return (
    <AppTextField
      {...props}
      type={isShown ? 'text' : 'password'}
      leadingIcon={LockOutlined}
      autoCapitalize="none"
      trailing={
        <IconButton
          edge="end"
          aria-label={translate.get('label.show_password')}
          aria-pressed={isShown}
          disabled={props.enabled === false}
          onClick={() => setShown(!isShown)}
        >
          <Eye />
        </IconButton>
      }
    />
  )
}
