/*
 * Opens the full-page field editor in two set-ups: a user name with every check in use, and a
 * biography with just length limits. A button pushes EditFieldRequester through the navigator, and
 * the editor calls back into the functions given here. Saving is simulated, so nothing is stored
 * and each opening starts again from the same initialValue.
 */
import { Button } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { EditFieldRequester } from '@/presentation/shared/forms/edit_field_requester'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import type { GallerySection } from '../section'

/**
 * Created once at module level, so the editor receives the same formatter instance on each render.
 */
const formatter = new LowercaseAlphanumericFormatter()
/**
 * Resolves after the given time and never rejects, so the simulated calls below cannot fail.
 */
const later = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * validate answers at once with null for a valid text or with a text key for the error. It looks
 * at the first character only: "sara" passes, while "1sara" and an empty text give the format
 * error. judge and save each wait one second, long enough for the editor's waiting states to be
 * seen.
 */
function Username() {
  const translate = useTranslate()
  const navigator = useNavigator()
  const open = () => {
    navigator.push<boolean>(() => (
      <EditFieldRequester
        initialValue="sara"
        pageTitle={translate.get('label.username')}
        fieldTitle={translate.get('label.username')}
        description={translate.get('label.username_description')}
        maxLength={20}
        minLength={3}
        formatter={formatter}
        validate={(text) => (/^[a-z]/.test(text) ? null : 'error.username_invalid_format')}
        judge={async () => {
          await later(1000)
          return translate.get('label.username_available')
        }}
        save={async () => {
          await later(1000)
          return true
        }}
      />
    ))
  }
  return (
    <Button variant="filled" onClick={open}>
      {translate.get('label.username')}
    </Button>
  )
}

/**
 * Starts empty with minLength 1, so the initial text is below the minimum. With no formatter,
 * validate or judge passed, length is the one rule set here, and save reports success without
 * delay.
 */
function Bio() {
  const translate = useTranslate()
  const navigator = useNavigator()
  const open = () => {
    navigator.push<boolean>(() => (
      <EditFieldRequester
        initialValue=""
        pageTitle={translate.get('label.bio')}
        fieldTitle={translate.get('label.bio')}
        description={translate.get('label.bio_description')}
        maxLength={120}
        minLength={1}
        maxLines={5}
        save={async () => true}
      />
    ))
  }
  return (
    <Button variant="filled" onClick={open}>
      {translate.get('label.bio')}
    </Button>
  )
}

export const section: GallerySection = {
  title: 'Field editor',
  examples: { 'user name': Username, bio: Bio },
}
