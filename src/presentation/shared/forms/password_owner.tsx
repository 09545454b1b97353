import { useTranslate } from '@/core/texts/translate'

interface PasswordOwnerProps {
  mobileNumber: string | undefined
  /** The password opens the backup of the account's key, not the account. */
  isForBackup?: boolean
}

/**
 * Tells the browser whose password the fields around it ask for. It keeps passwords by their owner's name, and takes
 * them for one and the same where there is none.
 */
export function PasswordOwner({ mobileNumber = '', isForBackup = false }: PasswordOwnerProps) {
  const translate = useTranslate()
  const name = isForBackup
    ? `${mobileNumber} ${translate.get('label.identity_backup_password')}`
    : mobileNumber
  return <input hidden readOnly autoComplete="username" value={name} />
}
