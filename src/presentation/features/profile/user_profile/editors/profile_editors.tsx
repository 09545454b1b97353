import { type ComponentProps, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import {
  EditFieldRequester,
  type EditFieldRequesterEvent,
} from '@/presentation/shared/forms/edit_field_requester'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import { findUserNameError, longestUserName, shortestUserName } from './user_name_rule'

interface EditorProps {
  /** The text as it is saved. */
  text: string
  /** Answers whether it worked; whoever saves says why not. */
  save: (text: string) => Promise<boolean>
}

export function ProfileNameEditor(props: EditorProps) {
  const translate = useTranslate()
  return (
    <ProfileFieldEditor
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
    <ProfileFieldEditor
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
  /** Null when nobody can say. */
  isAvailable: (userName: string) => Promise<boolean | null>
}

export function ProfileUserNameEditor({ isAvailable, ...props }: ProfileUserNameEditorProps) {
  const translate = useTranslate()
  return (
    <ProfileFieldEditor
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

type RequesterProps = ComponentProps<typeof EditFieldRequester>

interface ProfileFieldEditorProps
  extends EditorProps,
    Omit<RequesterProps, 'onSave' | 'onValueChanged' | 'bindEvents' | 'initialValue' | 'awaitResponse'> {
  /** What there is to say about a new text; an empty answer says nothing. */
  judge?: (text: string) => Promise<string>
}

/** A page for one text of the own profile. It stays until the text is saved, or is what it was. */
function ProfileFieldEditor({ text: saved, save, judge, ...field }: ProfileFieldEditorProps) {
  const translate = useTranslate()
  const tell = useRef<(event: EditFieldRequesterEvent) => Promise<void>>(undefined)
  return (
    <EditFieldRequester
      {...field}
      initialValue={saved}
      bindEvents={(handle) => {
        tell.current = handle
      }}
      awaitResponse={judge !== undefined}
      onValueChanged={async (text) => {
        if (judge) await tell.current?.({ kind: 'response', about: text, message: await judge(text) })
      }}
      onSave={async (text) => {
        if (text === saved.trim()) await tell.current?.({ kind: 'pop', delay: 0 })
        else if (await save(text))
          await tell.current?.({ kind: 'pop', message: translate.get('label.operation_successfully') })
      }}
    />
  )
}
