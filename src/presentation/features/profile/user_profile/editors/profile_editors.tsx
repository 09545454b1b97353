import type { ComponentProps } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { EditFieldRequester } from '@/presentation/shared/forms/edit_field_requester'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import { findUserNameError, longestUserName, shortestUserName } from './user_name_rule'

type EditorProps = Pick<ComponentProps<typeof EditFieldRequester>, 'initialValue' | 'save'>

export function ProfileNameEditor(props: EditorProps) {
  const translate = useTranslate()
  return (
    <EditFieldRequester
      {...props}
      pageTitle={translate.get('label.profile')}
      fieldTitle={translate.get('label.chat_display_name')}
      description={translate.get('label.profile_name_description')}
      maxLength={30}
      minLength={1}
      validate={(name) => (name.trim() === '' ? 'errors.name_required' : null)}
    />
  )
}

export function ProfileBioEditor(props: EditorProps) {
  const translate = useTranslate()
  return (
    <EditFieldRequester
      {...props}
      pageTitle={translate.get('label.bio')}
      fieldTitle={translate.get('label.bio')}
      description={translate.get('label.bio_description')}
      maxLength={120}
      minLength={1}
      maxLines={5}
    />
  )
}

const userNameFormatter = new LowercaseAlphanumericFormatter()

interface ProfileUserNameEditorProps extends EditorProps {
  /** Returns null if the service could not say. */
  isAvailable: (userName: string) => Promise<boolean | null>
}

export function ProfileUserNameEditor({ isAvailable, ...props }: ProfileUserNameEditorProps) {
  const translate = useTranslate()
  return (
    <EditFieldRequester
      {...props}
      pageTitle={translate.get('label.username')}
      fieldTitle={translate.get('label.username')}
      description={translate.get('label.username_description')}
      maxLength={longestUserName}
      minLength={shortestUserName}
      formatter={userNameFormatter}
      validate={findUserNameError}
      judge={async (userName) => {
        const isFree = await isAvailable(userName)
        return isFree === null
          ? ''
          : translate.get(isFree ? 'label.username_available' : 'label.username_unavailable')
      }}
    />
  )
}
